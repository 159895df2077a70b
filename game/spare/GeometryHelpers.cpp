#include "game/spare/GeometryHelpers.h"

#include <algorithm>

#include "engine/graphics/Mesh.h"

namespace Game::GeometryHelper {

static void Move(Points& vertices, Vector3 center) {
    for (Vector3& vertex : vertices) vertex -= center;
}
void MoveToIncenter(Points& vertices) { Move(vertices, Vector3(ComputeTriangleIncenter(vertices), 0)); }
void OptimizeCenter(Points& vertices) { Move(vertices, GetCenter(vertices)); }

Vector2 Compute2DPolygonCentroid(const Points& vertices) {
    Vector2 sum(0);
    float area = 0;
    for (std::size_t i = 0; i < vertices.size(); i++) {
        Vector2 from = vertices[i], to = vertices[(i + 1) % vertices.size()];
        float part = from.x * to.y - from.y * to.x;
        sum += (from + to) * part;
        area += part;
    }
    return sum / (3 * area);
}

float GetSide(Vector2 p, Vector2 a, Vector2 b) { return (p.x - a.x) * (b.y - a.y) - (p.y - a.y) * (b.x - a.x); }

bool InTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    bool side = GetSide(p, a, b) < 0;
    return (GetSide(p, b, c) < 0) == side && (GetSide(p, c, a) < 0) == side;
}

void Rescale(Points& vertices, float newSize) {
    if (vertices.empty()) return;
    Engine::Bounds box{vertices[0], vertices[0]};
    for (Vector3 vertex : vertices) box.Include(vertex);
    float factor = std::min(newSize / box.Size().x, newSize / box.Size().y);
    for (Vector3& vertex : vertices) vertex *= factor;
}

void RescaleMesh(Engine::Mesh& mesh, float newSize) {
    Points vertices = mesh.Vertices();
    Rescale(vertices, newSize);
    mesh.SetVertices(std::move(vertices));
    mesh.RecalculateBounds();
}

std::vector<Vector2> ConvexHull(std::vector<Vector2> points) {
    std::sort(
        points.begin(), points.end(), [](Vector2 a, Vector2 b) { return a.x < b.x || (a.x == b.x && a.y < b.y); });
    points.erase(std::unique(points.begin(), points.end()), points.end());
    if (points.size() < 3) return points;
    auto isRightTurn = [](Vector2 a, Vector2 b, Vector2 c) {
        return (b.x - a.x) * (c.y - b.y) - (b.y - a.y) * (c.x - b.x) < 0;
    };
    std::vector<Vector2> hull;
    auto walk = [&](auto first, auto last) {
        std::size_t start = hull.size();
        for (; first != last; ++first) {
            while (hull.size() >= start + 2 && isRightTurn(hull[hull.size() - 2], hull.back(), *first)) hull.pop_back();
            hull.push_back(*first);
        }
        hull.pop_back(); // it starts the other half
    };
    walk(points.begin(), points.end());
    walk(points.rbegin(), points.rend());
    return hull;
}

}
