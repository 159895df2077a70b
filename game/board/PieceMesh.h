#pragma once

#include "engine/core/Math.h"
#include "engine/core/Object.h"
#include "game/board/PolygonData.h"

namespace Engine {
class Mesh;
}

// The mesh of a single piece: its triangle, a border where it would vanish on a light or dark ground, its number.
//
// Tangents tell the shader what it looks at. In the triangle's corners x, y and z hold the distances to its three edges
// and w its inradius, from which edges, fades and shadows are drawn exactly at every size; in the number's corners too,
// where some of the distances may be below 0. Corners of a border have w = -1.
namespace Game::PieceMesh {

struct Style {
    Engine::Vector2 texCoords[3]; // of the triangle's corners
    std::optional<Engine::Color> border;
    std::optional<Engine::Color> number;
};
Engine::Ref<Engine::Mesh> Create(const PolygonData& data, const Style& style);

}
