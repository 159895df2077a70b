#include "game/board/GeometryHelper.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/graphics/Mesh.h"

namespace Game::GeometryHelper {

Vector2 ComputeTriangleIncenter(const Points& v) {
    if (v.size() != 3) {
        Engine::Log::Error("Trying to find incenter for non triangle polygon!");
        return {0, 0};
    }
    Vector2 p0 = v[0], p1 = v[1], p2 = v[2];
    float a = glm::length(p1 - p2), b = glm::length(p0 - p2), c = glm::length(p0 - p1);
    return (a * p0 + b * p1 + c * p2) / (a + b + c);
}

void MoveToIncenter(Points& vertices) {
    Vector3 center(ComputeTriangleIncenter(vertices), 0);
    for (Vector3& vertex : vertices) vertex -= center;
}

static std::pair<Vector2, Vector2> Box(const Points& vertices) {
    Vector2 low(vertices.empty() ? Vector3(0) : vertices[0]), high = low;
    for (Vector2 vertex : vertices) {
        low = glm::min(low, vertex);
        high = glm::max(high, vertex);
    }
    return {low, high};
}

Vector3 GetCenter(const Points& vertices) {
    auto [low, high] = Box(vertices);
    return {(low + high) * 0.5f, 0};
}

void OptimizeCenter(Points& vertices) {
    Vector3 center = GetCenter(vertices);
    for (Vector3& vertex : vertices) vertex -= center;
}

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

float GetDistance(Vector2 p, Vector2 a, Vector2 b) {
    return std::abs((a.y - p.y) * (b.x - a.x) - (a.x - p.x) * (b.y - a.y)) / glm::length(b - a);
}
float GetSide(Vector2 p, Vector2 a, Vector2 b) { return (p.x - a.x) * (b.y - a.y) - (p.y - a.y) * (b.x - a.x); }

bool InTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    bool side = GetSide(p, a, b) < 0;
    return (GetSide(p, b, c) < 0) == side && (GetSide(p, c, a) < 0) == side;
}

void Rescale(Points& vertices, float newSize) {
    auto [low, high] = Box(vertices);
    float factor = std::min(newSize / (high.x - low.x), newSize / (high.y - low.y));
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
