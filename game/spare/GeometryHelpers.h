#pragma once

#include "game/board/GeometryHelper.h"

namespace Engine {
class Mesh;
}

// More plane geometry.
namespace Game::GeometryHelper {

// Moves the points so that the incentre, or the middle of the bounding box, becomes the origin.
void MoveToIncenter(Points& vertices);
void OptimizeCenter(Points& vertices);
Vector2 Compute2DPolygonCentroid(const Points& vertices);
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
