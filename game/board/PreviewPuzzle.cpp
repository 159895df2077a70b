#include "game/board/PreviewPuzzle.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/graphics/Mesh.h"

namespace Game {

using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

DESCRIBED(PreviewPuzzle)

bool PreviewPuzzle::IsMeshValid() const {
    return meshFilter && meshFilter->SharedMesh() && meshFilter->SharedMesh()->VertexCount() > 0;
}

Ref<Engine::Mesh> PreviewPuzzle::Mesh() const {
    if (!IsMeshValid()) Engine::Log::Error("Puzzle: Trying to use component without Mesh assigned!");
    return meshFilter ? meshFilter->SharedMesh() : Ref<Engine::Mesh>();
}

void PreviewPuzzle::SetMesh(Ref<Engine::Mesh> value) {
    Clear();
    meshFilter->SetSharedMesh(value);
    if (!IsMeshValid()) return;
    SetDefaultPropertyBlockValues();
    CalculateTexCoords();
    ResetMeshFromShineEffect();
}

void PreviewPuzzle::Clear() {
    ownMesh = meshBeforeShine = {};
    if (meshFilter) meshFilter->SetSharedMesh({});
}

void PreviewPuzzle::TakeOwnMesh() {
    meshBeforeShine = {};
    if (ownMesh) return;
    ownMesh = Engine::Duplicate(*meshFilter->SharedMesh());
    meshFilter->SetSharedMesh(ownMesh);
}

void PreviewPuzzle::OnEnable() {
    EndShine(); // it may have been hidden in the middle of one
}

void PreviewPuzzle::EndShine() {
    isPlayingShineEffect = false;
    SetDefaultPropertyBlockValues();
    if (auto shared = meshBeforeShine) {
        Clear();
        meshFilter->SetSharedMesh(shared);
    }
    if (IsMeshValid()) ResetMeshFromShineEffect();
}

void PreviewPuzzle::Rescale(Vector2 newSize) {
    if (!meshFilter || !meshFilter->SharedMesh()) return Engine::Log::Error("Trying to postprocess empty mesh!");
    if (!IsMeshValid() || !(newSize.x > 0) || !(newSize.y > 0)) return;
    Vector2 size = Mesh()->GetBounds().Size();
    if (size.x == newSize.x || size.y == newSize.y) return;
    TakeOwnMesh();
    std::vector<Vector3> vertices = ownMesh->Vertices();
    float factor = std::min(newSize.x / size.x, newSize.y / size.y);
    for (Vector3& vertex : vertices) vertex *= factor;
    ownMesh->SetVertices(std::move(vertices));
    ownMesh->RecalculateBounds();
}

void PreviewPuzzle::ApplyProgressPreview(Puzzle::ProgressArray value) {
    progress = std::move(value);
    if (!IsMeshValid() || !progress) return;
    std::vector<Vector3> metadata = Mesh()->Normals();
    for (std::size_t i = 0; i < std::min(metadata.size(), progress->size() * 3); i++)
        metadata[i].z = (*progress)[i / 3];
    TakeOwnMesh();
    ownMesh->SetNormals(std::move(metadata));
}

void PreviewPuzzle::SetDefaultPropertyBlockValues() {
    if (!meshRenderer) return;
    meshRenderer->ChangeValues().Set("_ShinePosDir", Vector4(-1, -1, 1, 0));
    meshRenderer->ChangeValues().Set("_ShineDistance", 0.0f);
}

void PreviewPuzzle::CalculateTexCoords() {
    auto mesh = Mesh();
    mesh->RecalculateBounds();
    Vector2 corner = mesh->GetBounds().min, size = mesh->GetBounds().Size();
    std::vector<Vector2> places;
    for (Vector2 vertex : mesh->Vertices()) places.push_back((vertex - corner) / size);
    mesh->SetTexCoords(0, std::move(places));
}

void PreviewPuzzle::ResetMeshFromShineEffect() { Mesh()->SetTexCoords(1, std::vector<Vector2>(Mesh()->VertexCount())); }

void PreviewPuzzle::PlayShineEffect() {
    if (!IsActiveAndEnabled() || !IsMeshValid()) return;
    StopRoutine(shine);
    EndShine();
    shine = StartRoutine(ShineEffect());
}

// One piece from each of equal parts of the picture, so that they are spread all over it.
std::vector<int> PreviewPuzzle::GenerateShineIndices() const {
    int pieces = static_cast<int>(Mesh()->Triangles().size() / 3);
    auto part = [&](float percentage) {
        return std::min(static_cast<int>(std::nearbyint(static_cast<float>(pieces) * percentage)), pieces);
    };
    int count = Engine::Random::Range(part(minShinePolygonsNumPercentage), part(maxShinePolygonsNumPercentage) + 1);
    std::vector<int> vertices;
    for (int bucket = 0, start = 0; bucket < count; bucket++) {
        int size = pieces / count + (bucket < pieces % count);
        int piece = Engine::Random::Range(start, start + size);
        vertices.insert(vertices.end(), {piece * 3, piece * 3 + 1, piece * 3 + 2});
        start += size;
    }
    return vertices;
}

Engine::Routine PreviewPuzzle::ShineEffect() {
    isPlayingShineEffect = true;
    // Other previews of the same picture don't shine with this one.
    Ref<Engine::Mesh> shared = ownMesh ? meshBeforeShine : Mesh();
    TakeOwnMesh();
    meshBeforeShine = shared;
    Vector2 direction = shineDirection = Engine::Normalized(shineDirection);
    Vector2 origin = direction.x > 0 && direction.y >= 0 ? Vector2(0, 0)
        : direction.x <= 0 && direction.y > 0            ? Vector2(1, 0)
        : direction.x < 0 && direction.y <= 0            ? Vector2(1, 1)
                                                         : Vector2(0, 1);
    std::vector<Vector2> flags = ownMesh->TexCoords(1);
    flags.resize(ownMesh->VertexCount());
    for (int vertex : GenerateShineIndices()) flags[vertex].x = 1;
    ownMesh->SetTexCoords(1, std::move(flags));
    meshRenderer->ChangeValues().Set("_ShineDistance", shineDistance);

    Vector2 across = glm::abs(Vector2(1) - origin) - origin,
            speed = direction * std::abs(glm::dot(across, direction)) / shineTime;
    for (float time = 0; time < shineTime; time += Engine::Time::Delta()) {
        meshRenderer->ChangeValues().Set("_ShinePosDir", Vector4(origin + speed * time, direction));
        co_await Engine::NextFrame();
    }
    EndShine();
}

}
