#include "game/board/PieceMesh.h"

#include <cmath>

#include "engine/graphics/Mesh.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/WireframeMeshBuilder.h"

namespace Game::PieceMesh {

using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

// How far a place lies inside each edge of a triangle, and the triangle's inradius.
static Vector4 EdgesAt(Vector2 place, const std::vector<Vector3>& corners) {
    auto area = [](Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); };
    float whole = area(corners[0], corners[1], corners[2]), around = 0;
    Vector4 edges(0);
    for (int i = 0; i < 3; i++) {
        Vector2 start = corners[(i + 1) % 3], end = corners[(i + 2) % 3];
        float length = glm::distance(start, end);
        around += length;
        if (length > 0) edges[i] = area(place, start, end) / length * (whole < 0 ? -1.0f : 1.0f);
    }
    if (around > 0) edges.w = std::abs(whole) / around;
    return edges;
}

Engine::Ref<Engine::Mesh> Create(const PolygonData& data, const Style& style) {
    int count = static_cast<int>(data.Vertices.size());
    std::vector<Vector3> vertices = data.Vertices, normals(count, Vector3(static_cast<float>(data.Idx), 1, 1));
    std::vector<Engine::Color> colors(count, data.Color);
    std::vector<Vector2> uvs;
    std::vector<Vector4> tangents(count, Vector4(0));
    std::vector<int> triangles;
    for (int i = 0; i < count; i++) uvs.push_back(style.texCoords[i % 3]);
    for (int i = 0; i + 2 < count; i++) triangles.insert(triangles.end(), {0, i + 1, i + 2});

    if (count == 3) {
        for (int i = 0; i < 3; i++) tangents[i] = EdgesAt(vertices[i], vertices);
        if (style.border) {
            for (int i = 0; i < 3; i++) {
                CornerOffsets offsets = OffsetsAt(vertices[(i + 2) % 3], vertices[i], vertices[(i + 1) % 3]);
                vertices.insert(vertices.end(), 2, vertices[i]);
                uvs.insert(uvs.end(), {Vector2(0), Vector2(offsets.unitMitre)});
            }
            normals.insert(normals.end(), 6, Vector3(1));
            colors.insert(colors.end(), 6, *style.border);
            tangents.insert(tangents.end(), 6, Vector4(0, 0, 0, -1));
            for (int corner : {2, 1, 0, 1, 2, 3, 4, 3, 2, 3, 4, 5, 5, 0, 1, 0, 5, 4})
                triangles.push_back(count + corner);
        }
    }
    if (style.number) {
        NumbersFontManager::Instance()->AddNumberData({vertices, colors, uvs, nullptr, nullptr, triangles, normals},
            data.Incetner.x, data.Incetner.y, 0, data.Idx, *style.number, data.FontScale, 0);
        int first = static_cast<int>(tangents.size());
        tangents.resize(vertices.size(), Vector4(0));
        if (count == 3)
            for (std::size_t i = first; i < vertices.size(); i++) tangents[i] = EdgesAt(vertices[i], data.Vertices);
    }

    auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetColors(std::move(colors));
    mesh->SetTexCoords(0, std::move(uvs));
    mesh->SetTangents(std::move(tangents));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
    return mesh;
}

}
