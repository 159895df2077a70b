#include "game/board/PuzzleShuffler.h"

#include <algorithm>

#include "engine/graphics/Mesh.h"
#include "game/board/GeometryHelper.h"

namespace Game::PuzzleShuffler {

using Engine::Vector2;
using Engine::Vector3;

namespace {

struct TriangleInfo {
    Vector3 center;
    int firstVertex;
    float distanceToFirst = 0; // squared
};

float SquaredDistance(Vector3 a, Vector3 b) { return glm::dot(a - b, a - b); }

std::size_t FindNearestTriangle(const std::vector<TriangleInfo>& triangles, Vector3 point) {
    std::size_t nearest = 0;
    for (std::size_t i = 1; i < triangles.size(); i++)
        if (SquaredDistance(triangles[i].center, point) < SquaredDistance(triangles[nearest].center, point))
            nearest = i;
    return nearest;
}

// Half the diagonal of a triangle's box, on average.
float GetAverageVertexDiagonal(const std::vector<Vector3>& v) {
    float sum = 0;
    for (std::size_t i = 0; i + 2 < v.size(); i += 3) {
        Vector2 low = glm::min(glm::min(v[i], v[i + 1]), v[i + 2]), high = glm::max(glm::max(v[i], v[i + 1]), v[i + 2]);
        sum += glm::length(high - low) / 2;
    }
    return sum / static_cast<float>(v.size() / 3);
}

// The next piece is the one closest to the layer's first among those in the band of distances from the piece before,
// else among the nearer ones, else among all. With the pieces in order of that closeness, the first fitting one is it.
void NumberLayer(
    std::vector<TriangleInfo> triangles, Vector3 middle, float nearest, float farthest, std::map<int, int>& numbers) {
    TriangleInfo first = triangles[FindNearestTriangle(triangles, middle)];
    for (auto& triangle : triangles)
        triangle.distanceToFirst =
            triangle.firstVertex == first.firstVertex ? -1 : SquaredDistance(triangle.center, first.center);
    std::stable_sort(triangles.begin(), triangles.end(),
        [](const auto& a, const auto& b) { return a.distanceToFirst < b.distanceToFirst; });

    std::vector<int> next(triangles.size()); // a chain through those that are left
    for (std::size_t i = 0; i < next.size(); i++) next[i] = static_cast<int>(i) + 1;
    int end = static_cast<int>(triangles.size()), number = 1;
    numbers[first.firstVertex] = number;
    Vector3 previous = first.center;
    while (next[0] != end) {
        int beforeChosen = 0;
        bool isNear = false;
        for (int before = 0, i = next[0]; i != end; before = i, i = next[i]) {
            float distance = glm::length(triangles[i].center - previous);
            if (distance >= nearest && distance <= farthest) {
                beforeChosen = before;
                break;
            }
            if (!isNear && distance < nearest) {
                beforeChosen = before;
                isNear = true;
            }
        }
        int chosen = next[beforeChosen];
        next[beforeChosen] = next[chosen];
        numbers[triangles[chosen].firstVertex] = ++number;
        previous = triangles[chosen].center;
    }
}

}

std::map<int, int> CalculateRelocationTable(const std::vector<Vector3>& vertices, const std::vector<Vector3>& normals,
    const PolygonsShuffleSettings& settings) {
    std::map<int, int> numbers;
    if (vertices.size() < 3) return numbers;
    std::map<int, std::vector<TriangleInfo>> layers;
    for (int i = 0; i + 2 < static_cast<int>(std::min(vertices.size(), normals.size())); i += 3)
        layers[static_cast<int>(normals[i].y)].push_back({(vertices[i] + vertices[i + 1] + vertices[i + 2]) / 3.0f, i});

    float size = GetAverageVertexDiagonal(vertices) * settings.polygonsAverageDiagonalScaler;
    Vector3 center = GeometryHelper::GetCenter(vertices);
    for (const auto& [layer, triangles] : layers)
        NumberLayer(triangles, center, settings.minPolygonsDistanceMultiplier * size,
            settings.maxPolygonsDistanceMultiplier * size, numbers);
    return numbers;
}

void ShuffleMesh(Engine::Mesh& mesh, const PolygonsShuffleSettings& settings) {
    std::vector<Vector3> normals = mesh.Normals();
    for (auto [firstVertex, number] : CalculateRelocationTable(mesh.Vertices(), normals, settings))
        for (int i = 0; i < 3; i++) normals[firstVertex + i].x = static_cast<float>(number);
    mesh.SetNormals(std::move(normals));
}

}

namespace Game {

DESCRIBED(PolygonsShuffleSettings)

}
