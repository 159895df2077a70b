#include "game/board/WireframeMeshBuilder.h"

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
    MinFontScale = haveNumbers ? std::min(MinFontScale, scale) : scale;
    MaxFontScale = haveNumbers ? std::max(MaxFontScale, scale) : scale;
    haveNumbers = true;
    NumbersFontManager::Instance()->AddNumberData({vertices, colors, uvs, &fontScale, &layersIdx, triangles, normals},
        center.x, center.y, 0, number, color, scale, layerIndex);
}

Engine::Ref<Engine::Mesh> WireframeMeshBuilder::BuildMesh() const {
    auto mesh = Engine::Make<Engine::Mesh>();
    FillMesh(*mesh);
    return mesh;
}

void WireframeMeshBuilder::FillMesh(Engine::Mesh& mesh) const {
    mesh.Clear();
    mesh.SetVertices(vertices);
    mesh.SetNormals(normals);
    mesh.SetColors(colors);
    mesh.SetTexCoords(0, uvs);
    mesh.SetTexCoords(1, fontScale);
    mesh.SetTexCoords(2, layersIdx);
    mesh.SetTriangles(triangles);
    mesh.RecalculateBounds();
}

}
