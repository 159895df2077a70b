#include "game/spare/PolygonMesh.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "framework/general/debug/CustomDebug.h"
#include "game/board/GeometryHelper.h"
#include "game/spare/Triangulator.h"

namespace Game {

using Engine::Ref;
using Engine::Vector3;

DESCRIBED(PolygonMesh)
DESCRIBED(MeshBaker)

std::vector<int> PolygonMesh::Triangles() const { return Triangulator::Triangulate(vertices); }

Ref<Engine::Material> PolygonMesh::Material() {
    return material ? material : material = Engine::Make<Engine::Material>("Colored");
}

Vector3 PolygonMesh::Size() {
    UpdateView();
    return mesh->GetBounds().Size();
}

void PolygonMesh::UpdateView() {
    if (!std::exchange(isChanged, false)) return;
    if (!mesh) mesh = Engine::Make<Engine::Mesh>();
    if (!filter) filter = Owner().NeedComponent<Engine::MeshFilter>();
    if (!renderer) renderer = Owner().NeedComponent<Engine::MeshRenderer>();
    bool isInMesh = colorMode == PolygonColorMode::Mesh;
    mesh->Clear();
    mesh->SetVertices(vertices);
    mesh->SetColors(std::vector<Engine::Color>(vertices.size(), isInMesh ? color : Engine::Color::White));
    mesh->SetTexCoords(0, std::vector<Engine::Vector2>(vertices.size()));
    mesh->SetTriangles(Triangles());
    mesh->RecalculateBounds();
    filter->SetSharedMesh(mesh);
    if (renderer->SharedMaterial() != Material()) renderer->SetSharedMaterial(Material());
    if (!isInMesh) renderer->OwnMaterial()->SetMainColor(color);
}

void MeshBaker::Bake(bool placeIncenters) {
    auto polygons = Owner().GetComponentsBelow<PolygonMesh>();
    if (polygons.empty()) return Modules::General::CustomDebug::Log("MeshBaker: No PolygonMeses in childrens!");
    auto mesh = Engine::Make<Engine::Mesh>();
    Owner().NeedComponent<Engine::MeshFilter>()->SetSharedMesh(mesh);
    Owner().NeedComponent<Engine::MeshRenderer>()->SetSharedMaterial(polygons[0]->Material());

    // Polygons are destroyed one by one below. Side by side, none takes another one with it.
    for (const auto& polygon : polygons)
        if (&polygon->Owner() != &Owner()) polygon->Owner().SetParent(&Owner());

    std::vector<Vector3> vertices, normals;
    std::vector<Engine::Color> colors;
    std::vector<int> triangles;
    float number = 0;
    for (const auto& polygon : polygons) {
        number++;
        const auto& outline = polygon->Vertices();
        for (int index : Triangulator::Triangulate(outline, static_cast<int>(vertices.size())))
            triangles.push_back(index);
        vertices.insert(vertices.end(), outline.begin(), outline.end());
        colors.insert(colors.end(), outline.size(), polygon->GetColor());
        if (placeIncenters && outline.size() == 3)
            normals.insert(normals.end(), 3, Vector3(number, GeometryHelper::ComputeTriangleIncenter(outline)));
        if (&polygon->Owner() == &Owner())
            Engine::DestroyNow(polygon);
        else
            Engine::DestroyNow(&polygon->Owner());
    }
    if (normals.size() != vertices.size()) normals.assign(vertices.size(), Vector3(0));
    mesh->SetTexCoords(0, std::vector<Engine::Vector2>(vertices.size()));
    mesh->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetColors(std::move(colors));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
}

}
