#pragma once

#include <vector>

#include "engine/core/Math.h"

namespace Game::Triangulator {

// Cuts a flat outline into triangles that run clockwise, three indices each, counted from an offset. An outline that
// crosses itself gives as many triangles as were found.
std::vector<int> Triangulate(const std::vector<Engine::Vector3>& points, int offset = 0);
// Positive when the outline runs anticlockwise.
float Area(const std::vector<Engine::Vector3>& points);

}
