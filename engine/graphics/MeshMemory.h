#pragma once

#include "engine/graphics/Mesh.h"

namespace Engine {

// Leaves the mesh's data to the graphics device alone: it is drawn as before, but its lists are empty until they are
// set anew. A mesh with bones keeps them, since its corners are moved here, and so does every mesh while there is no
// device.
void MakeUnreadable(Mesh& mesh);
bool IsReadable(const Mesh& mesh);

}
