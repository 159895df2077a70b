#pragma once

#include <string>

#include "engine/core/Encoding.h"
#include "engine/graphics/Mesh.h"

namespace Engine::MeshFile {

// Flat triangles, each with one colour and one normal: their number, then one after the other as they lie in memory.
std::string Write(const Mesh& mesh);
Mesh* Read(const Bytes& content);

}
