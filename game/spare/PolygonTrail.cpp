#include "game/spare/PolygonTrail.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Game {

using Engine::Color, Engine::Vector3;

DESCRIBED(TrailSettings)
DESCRIBED(PolygonTrail)

static constexpr float SmallestLag = 10, LargestLag = 500;

void PolygonTrail::Initialize(const Engine::Mesh& piece) {
    OnDestroy();
    if (piece.VertexCount() < 3) return;
    if (!trailSettings) trailSettings = Engine::Make<TrailSettings>();
    corners.assign(piece.Vertices().begin(), piece.Vertices().begin() + 3);
    mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(corners);
    Color color = piece.Colors().empty() ? Color::White : piece.Colors().front();
    mesh->SetColors(std::vector<Color>(3, {color.r, color.g, color.b, trailSettings->mainOpacity}));
    mesh->SetTriangles({0, 1, 2});
    trailObject = Engine::SceneObject::Create("Trail", &Owner());
    trailObject->AddComponent<Engine::MeshFilter>()->SetSharedMesh(mesh);
    auto renderer = trailObject->AddComponent<Engine::MeshRenderer>();
    renderer->SetSharedMaterial(Engine::Make<Engine::Material>("Colored"));
    tail = Vector3(0);
    lastPosition = GetTransform().Position();
}

void PolygonTrail::OnDestroy() {
    Engine::Destroy(std::exchange(trailObject, {}));
    mesh = {};
}

void PolygonTrail::OnReturnToPool() {
    OnDestroy();
    GetTransform().SetLocalScale(1);
}

std::size_t PolygonTrail::FindTail(Vector3 movement) const {
    std::size_t last = 0;
    for (std::size_t i = 1; i < corners.size(); i++)
        if (glm::dot(corners[i], movement) < glm::dot(corners[last], movement)) last = i;
    return last;
}

void PolygonTrail::LateUpdate() {
    if (!mesh) return;
    Vector3 position = GetTransform().Position(), movement = position - std::exchange(lastPosition, position);
    float lag = glm::length(tail -= movement);
    bool isNear = lag <= SmallestLag, isMoving = movement != Vector3(0);
    if (isNear && isMoving) {
        tailCorner = FindTail(-tail); // now another one may become the hindmost
    } else if (lag > 0) {
        float speed = Engine::Lerp(trailSettings->minSpeed, trailSettings->maxSpeed, lag / LargestLag);
        tail *= std::max(1 - speed * Engine::Time::Delta() / lag, 0.0f);
    }
    auto vertices = corners;
    vertices[tailCorner] += tail / std::max(GetTransform().Scale().x, 0.001f);
    auto colors = mesh->Colors();
    for (std::size_t i = 0; i < colors.size(); i++)
        colors[i].a = i == tailCorner ? trailSettings->tailOpacity : trailSettings->mainOpacity;
    mesh->SetVertices(std::move(vertices));
    mesh->SetColors(std::move(colors));
    mesh->RecalculateBounds();
}

}
