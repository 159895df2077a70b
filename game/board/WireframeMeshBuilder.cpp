#include "game/board/WireframeMeshBuilder.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/Mesh.h"
#include "game/board/NumbersFontManager.h"

namespace Game {

using Engine::Normalized;
using Engine::Vector2;
using Engine::Vector3;

CornerOffsets OffsetsAt(Vector3 previous, Vector3 corner, Vector3 next) {
    Vector3 toPrevious = Normalized(previous - corner), toNext = Normalized(next - corner),
            bisector = Normalized(toPrevious + toNext);
    float side = toPrevious.x * toNext.y - toPrevious.y * toNext.x >= 0 ? 1.0f : -1.0f;
    // The sine of half the angle between the edges.
    float half = std::sqrt(std::max((1 - glm::dot(toPrevious, toNext)) / 2, 1e-12f));
    return {bisector * (side * 0.5f / half), Vector3(-toPrevious.y, toPrevious.x, 0) * -0.5f, bisector * (-side * 0.5f),
        Vector3(-toNext.y, toNext.x, 0) * 0.5f, bisector / half};
}

WireframeMeshBuilder::WireframeMeshBuilder(int capacity) {
    // Each corner of the picture becomes four, and most pieces have two digits.
    std::size_t expected = static_cast<std::size_t>(capacity) * 7;
    vertices.reserve(expected);
    normals.reserve(expected);
    colors.reserve(expected);
    uvs.reserve(expected);
    fontScale.reserve(expected);
    layersIdx.reserve(expected);
    triangles.reserve(expected * 2);
}

void WireframeMeshBuilder::AddPolygon(
    const std::vector<Vector3>& perimeter, std::optional<Engine::Color> color, int layerIdx) {
    int count = static_cast<int>(perimeter.size()), first = static_cast<int>(vertices.size());
    for (int i = 0; i < count; i++) {
        CornerOffsets offsets = OffsetsAt(perimeter[(i + count - 1) % count], perimeter[i], perimeter[(i + 1) % count]);
        int inner = first + i * 4, incoming = inner + 1, middle = inner + 2, outgoing = inner + 3;
        vertices.insert(vertices.end(), 4, perimeter[i]);
        normals.insert(normals.end(), {offsets.inner, offsets.incoming, offsets.middle, offsets.outgoing});
        if (i > 0) triangles.insert(triangles.end(), {inner - 4, inner - 1, incoming, incoming, inner, inner - 4});
        triangles.insert(triangles.end(), {inner, incoming, middle, inner, middle, outgoing});
    }
    int added = count * 4, last = first + added - 4;
    if (count > 0) triangles.insert(triangles.end(), {last, last + 3, first + 1, first + 1, first, last});
    colors.insert(colors.end(), added, color.value_or(Color));
    uvs.insert(uvs.end(), added, Vector2(2));
    fontScale.insert(fontScale.end(), added, Vector2(0));
    layersIdx.insert(layersIdx.end(), added, Vector2(layerIdx));
}

void WireframeMeshBuilder::AddNumber(
    Vector3 center, PieceNumber number, Engine::Color color, float scale, int layerIndex) {
    MinFontScale = numbers.empty() ? scale : std::min(MinFontScale, scale);
    MaxFontScale = numbers.empty() ? scale : std::max(MaxFontScale, scale);
    int first = static_cast<int>(vertices.size());
    NumbersFontManager::Instance()->AddNumberData(
        {vertices, colors, uvs, &fontScale, &layersIdx, numberTriangles, normals}, center.x, center.y, 0, number, color,
        scale, layerIndex);
    Vector2 low(vertices[first]), high = low;
    for (std::size_t i = first; i < vertices.size(); i++) {
        low = glm::min(low, Vector2(vertices[i]));
        high = glm::max(high, Vector2(vertices[i]));
    }
    numbers.push_back({first, static_cast<int>(vertices.size()), layerIndex, scale, (low + high) / 2.0f,
        (high - low) / (2 * std::max(scale, 1e-6f))});
}

void WireframeMeshBuilder::AddPlatedNumber(
    Vector3 center, PieceNumber number, Engine::Color color, float scale, int layerIndex) {
    int first = static_cast<int>(vertices.size());
    vertices.insert(vertices.end(), 4, center);
    normals.insert(normals.end(), 4, Vector3(static_cast<float>(number), -1, 0));
    colors.insert(colors.end(), 4, Engine::Color::White);
    uvs.insert(uvs.end(), {{3, 5}, {5, 5}, {5, 3}, {3, 3}});
    fontScale.insert(fontScale.end(), 4, Vector2(scale));
    layersIdx.insert(layersIdx.end(), 4, Vector2(layerIndex));
    numberTriangles.insert(numberTriangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    AddNumber(center, number, color, scale, layerIndex);
    numbers.back().firstVertex = first;
}

// All grow together. One that would meet another steps aside, so little that it stays within its piece, and stops where
// that doesn't help.
void WireframeMeshBuilder::GrowNumbers(Engine::Mesh& mesh) const {
    constexpr float Smallest = 0.012f, Largest = 0.072f, Step = 1.04f;
    constexpr float Aside = 0.4f, Apart = 0.35f, Gap = 0.12f, Above = 0.03f; // of the number's height
    std::vector<Number> grown = numbers;
    auto isFree = [&](const Number& a) {
        return std::none_of(grown.begin(), grown.end(), [&](const Number& b) {
            if (a.firstVertex == b.firstVertex || a.layer != b.layer)
                return false; // two layers are never seen together
            Vector2 way = glm::abs(a.middle - b.middle), taken = a.halfSize * a.scale + b.halfSize * b.scale;
            // In one line they would be read as one number, so the edge between them stays in sight.
            bool isInLine = way.y < taken.y / 2;
            return way.x < taken.x + (isInLine ? Apart : Gap) * taken.y && way.y < taken.y * (1 + Above);
        });
    };
    for (float scale = Smallest; scale < Largest; scale *= Step)
        for (std::size_t i = 0; i < numbers.size(); i++) {
            if (grown[i].scale >= scale) continue;
            Number next = numbers[i];
            next.scale = scale;
            for (Vector2 way : {Vector2(0), {1, 0}, {-1, 0}, {0, 1}, {0, -1}, {0.7f, 0.7f}, {-0.7f, 0.7f},
                     {0.7f, -0.7f}, {-0.7f, -0.7f}}) {
                next.middle = numbers[i].middle + way * (Aside * 2 * numbers[i].halfSize.y * numbers[i].scale);
                if (!isFree(next)) continue;
                grown[i] = next;
                break;
            }
        }
    std::vector<Vector3> ways = normals;
    std::vector<Engine::Vector4> tangents(vertices.size(), Engine::Vector4(0));
    for (std::size_t i = 0; i < numbers.size(); i++)
        for (int corner = numbers[i].firstVertex; corner < numbers[i].endVertex; corner++) {
            Vector2 way = grown[i].middle - numbers[i].middle;
            ways[corner] = {normals[corner].x, way.x, way.y};
            tangents[corner] = Engine::Vector4(numbers[i].middle, grown[i].scale, numbers[i].halfSize.x);
        }
    mesh.SetNormals(std::move(ways));
    mesh.SetTangents(std::move(tangents));
}

Engine::Ref<Engine::Mesh> WireframeMeshBuilder::BuildMesh() const {
    auto mesh = Engine::Make<Engine::Mesh>();
    FillMesh(*mesh);
    return mesh;
}

void WireframeMeshBuilder::FillMesh(Engine::Mesh& mesh) const {
    mesh.Clear();
    mesh.SetVertices(vertices);
    GrowNumbers(mesh);
    mesh.SetColors(colors);
    mesh.SetTexCoords(0, uvs);
    mesh.SetTexCoords(1, fontScale);
    mesh.SetTexCoords(2, layersIdx);
    // No neighbour's outline crosses a number.
    std::vector<int> all = triangles;
    all.insert(all.end(), numberTriangles.begin(), numberTriangles.end());
    mesh.SetTriangles(std::move(all));
    mesh.RecalculateBounds();
}

}
