#include "game/spare/PuzzleEntity.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/board/GeometryHelper.h"
#include "game/board/Puzzle.h"

namespace Game {

using Engine::Ref;
using Engine::Vector3;

DESCRIBED(Point2)
DESCRIBED(TriangleShape)
DESCRIBED(IPuzzleBuilder)
DESCRIBED(IPuzzleLayer)
DESCRIBED(IPuzzleWorker)
DESCRIBED(VellorPuzzleBuilder)
DESCRIBED(PuzzleTestWorker)
DESCRIBED(PuzzleEntity)

void TriangleShape::Show(Ref<Engine::Mesh> triangle, Ref<Engine::Material> material) {
    Owner().AddComponent<Engine::MeshFilter>()->SetSharedMesh(triangle);
    Owner().AddComponent<Engine::MeshRenderer>()->SetSharedMaterial(material);
}

void PuzzleEntity::Update() {
    for (const auto& worker : std::vector(workers)) worker->Update(*this);
}

void PuzzleEntity::Build() {
    for (const auto& layer : layers) layer->BuildLayer(*this);
}

Ref<Engine::Material> PuzzleEntity::Material() {
    auto renderer = GetComponent<Engine::MeshRenderer>();
    if (!renderer || !renderer->SharedMaterial()) SetDefaultMaterial();
    return GetComponent<Engine::MeshRenderer>()->SharedMaterial();
}
void PuzzleEntity::SetMaterial(Ref<Engine::Material> value) {
    Owner().NeedComponent<Engine::MeshRenderer>()->SetSharedMaterial(value);
}
void PuzzleEntity::SetDefaultMaterial() { SetMaterial(Puzzle::DefaultMaterial()); }

Engine::Vector2 PuzzleEntity::GetIncenter(int idx) const {
    if (shapes.empty()) return {0, 0};
    return GeometryHelper::ComputeTriangleIncenter(
        shapes[std::clamp(idx, 1, static_cast<int>(shapes.size())) - 1]->Vertices);
}

Engine::Vector2 PuzzleEntity::GetWorldIncenter(int idx) const {
    if (shapes.empty()) return {0, 0};
    return GetIncenter(idx) * Engine::Vector2(GetTransform().Scale()) + Engine::Vector2(GetTransform().Position());
}

Ref<Engine::Mesh> PuzzleEntity::Mesh() const {
    if (mesh && mesh->VertexCount()) return mesh;
    auto filter = GetComponent<Engine::MeshFilter>();
    auto shown = filter ? filter->SharedMesh() : Ref<Engine::Mesh>();
    if (!shown || !shown->VertexCount()) Engine::Log::Error("Puzzle: Trying to use component without Mesh assigned!");
    return shown;
}

void PuzzleEntity::SetMesh(const Engine::Mesh& value) {
    mesh = Engine::Duplicate(value);
    if (auto filter = GetComponent<Engine::MeshFilter>()) filter->SetSharedMesh(mesh);
    for (const auto& shape : shapes)
        if (shape) Engine::Destroy(&shape->Owner());
    dataContainer.clear();
    shapes = builder ? builder->Build(*this) : Shapes();
}

Shapes VellorPuzzleBuilder::Build(PuzzleEntity& entity) {
    Shapes shapes;
    Ref<Engine::Mesh> picture = entity.Mesh();
    Puzzle::ForEachPolygon(picture->Vertices(), picture->Normals(), [&](std::vector<Vector3>& vertices, int end) {
        if (vertices.size() != 3) return;
        int number = int(picture->Normals()[end - 1].x);
        auto object = Engine::SceneObject::Create("polygon_" + std::to_string(number), &entity.Owner());
        auto shape = object->AddComponent<TriangleShape>();
        shape->Idx = number;
        shape->Vertices = vertices;
        Vector3 center = shape->Center();
        object->GetTransform().SetLocalPosition(center);
        for (Vector3& vertex : vertices) vertex -= center;

        auto triangle = Engine::Make<Engine::Mesh>();
        std::vector<Vector3> normals(picture->Normals().begin() + end - 3, picture->Normals().begin() + end);
        for (Vector3& normal : normals) normal.y = 1;
        triangle->SetVertices(vertices);
        triangle->SetNormals(std::move(normals));
        if (!picture->Colors().empty())
            triangle->SetColors({picture->Colors().begin() + end - 3, picture->Colors().begin() + end});
        triangle->SetTriangles({0, 1, 2});
        triangle->RecalculateBounds();
        shape->Show(triangle, entity.Material());
        shapes.push_back(shape);
    });
    return shapes;
}

void PuzzleTestWorker::Update(PuzzleEntity& entity) {
    for (const auto& shape : entity.shapes) {
        if (!shape) continue;
        float swing = std::sin(Engine::Time::Now() + 2 * float(shape->Idx) / float(entity.shapes.size())) * 2;
        shape->GetTransform().SetPosition(shape->GetTransform().Position() + Vector3(0, 0, swing));
    }
}

}
