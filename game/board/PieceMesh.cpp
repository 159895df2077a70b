#include "game/board/PieceMesh.h"

#include "engine/graphics/Mesh.h"
#include "game/board/GeometryHelper.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/WireframeMeshBuilder.h"

namespace Game::PieceMesh {

using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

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
        float inradius =
            GeometryHelper::GetDistance(GeometryHelper::ComputeTriangleIncenter(vertices), vertices[0], vertices[1]);
        for (int i = 0; i < 3; i++) {
            tangents[i][i] = GeometryHelper::GetDistance(vertices[i], vertices[(i + 1) % 3], vertices[(i + 2) % 3]);
            tangents[i].w = inradius;
        }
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
            data.Incetner.x, data.Incetner.y, 0, data.Idx, *style.number, data.FontScale * style.numberScale, 0);
        tangents.resize(vertices.size(), Vector4(0));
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
