#pragma once

#include <functional>

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

namespace Engine {
class Mesh;
}

namespace Game {

namespace CommonUtility {
// A routine that calls the action after the current frame has been drawn.
Engine::Routine CallInEndOfFrame(std::function<void()> action);
}

namespace Utils {

using Engine::Mesh;
using Engine::Ref;

// Copies of a mesh's first triangle, with texture places that span its bounding box or lie on one common plane. Empty
// without a source.
Ref<Mesh> CreateMeshWithUV(Ref<Mesh> mesh);
Ref<Mesh> CreateMeshWithUV2(Ref<Mesh> mesh);

}

}
