#pragma once

#include <vector>

#include "engine/core/Math.h"

// Plane geometry. Points are in space, but their z is ignored.
namespace Game::GeometryHelper {

using Engine::Vector2;
using Engine::Vector3;
using Points = std::vector<Vector3>;

// The middle of the circle that touches all three sides. Not finite when the corners are one point; (0, 0), with an
// error in the log, for anything but a triangle.
Vector2 ComputeTriangleIncenter(const Points& vertices);
// The middle of the bounding box.
Vector3 GetCenter(const Points& vertices);
// The distance from the point to the line through a and b.
float GetDistance(Vector2 p, Vector2 a, Vector2 b);

}
