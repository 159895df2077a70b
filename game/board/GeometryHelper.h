#pragma once

#include <vector>

#include "engine/core/Math.h"

namespace Engine {
class Mesh;
}

// Plane geometry. Points are in space, but their z is ignored.
namespace Game::GeometryHelper {

using Engine::Vector2;
using Engine::Vector3;
using Points = std::vector<Vector3>;

// The middle of the circle that touches all three sides. Not finite when the corners are one point; (0, 0), with an
// error in the log, for anything but a triangle.
Vector2 ComputeTriangleIncenter(const Points& vertices);
// Moves the points so that the incentre becomes the origin.
void MoveToIncenter(Points& vertices);
// The middle of the bounding box.
Vector3 GetCenter(const Points& vertices);
void OptimizeCenter(Points& vertices);
Vector2 Compute2DPolygonCentroid(const Points& vertices);
// The distance from the point to the line through a and b.
float GetDistance(Vector2 p, Vector2 a, Vector2 b);
// The sign tells on which side of the line from a to b the point lies.
float GetSide(Vector2 p, Vector2 a, Vector2 b);
bool InTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c);
// Brings the longer side of the bounding box to a length.
void Rescale(Points& vertices, float newSize);
void RescaleMesh(Engine::Mesh& mesh, float newSize);

// The points at the corners of the smallest outline without dents that holds all of them, against the clock. Points
// that lie on its sides stay.
std::vector<Vector2> ConvexHull(std::vector<Vector2> points);

}
