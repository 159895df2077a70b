#include "game/board/GeometryHelper.h"

#include <cmath>

#include "engine/core/Log.h"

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

Vector3 GetCenter(const Points& vertices) {
    Vector2 low(vertices.empty() ? Vector3(0) : vertices[0]), high = low;
    for (Vector2 vertex : vertices) {
        low = glm::min(low, vertex);
        high = glm::max(high, vertex);
    }
    return {(low + high) * 0.5f, 0};
}

float GetDistance(Vector2 p, Vector2 a, Vector2 b) {
    return std::abs((a.y - p.y) * (b.x - a.x) - (a.x - p.x) * (b.y - a.y)) / glm::length(b - a);
}

}
