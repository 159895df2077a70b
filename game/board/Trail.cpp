#include "game/board/Trail.h"

#include <algorithm>
#include <array>

#include "engine/core/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/board/Polygon.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(Trail)

static constexpr float TrailRootOffset = 10, MinDistanceToPlayTrail = 12;

void Trail::Initialize(Engine::Ref<Polygon> piece, float seconds) {
    targetPolygon = piece;
    lifeTime = seconds;
    points.clear();
    GetTransform().SetPosition(GetTransform().Position() + Vector3(0, 0, TrailRootOffset));
    const auto& vertices = piece->Mesh()->Vertices();
    auto isLeft = [](Vector3 a, Vector3 b) { return a.x < b.x; };
    leftmostMeshPoint = *std::min_element(vertices.begin(), vertices.end(), isLeft);
    rightmostMeshPoint = *std::max_element(vertices.begin(), vertices.end(), isLeft);
    lastPolygonPosition = piece->FlightAnimationRoot().Position();
    RecalculateParticleSystems();
}

void Trail::SetShouldEmit(bool value) {
    if (value == shouldEmit) return;
    shouldEmit = value;
    if (!mainSystem) return;
    if (value)
        mainSystem->Play();
    else
        mainSystem->Stop();
}

void Trail::DestroyTrail() {
    isDestroyed = true;
    Engine::Destroy(&Owner());
}

void Trail::RecalculateParticleSystems() {
    Vector2 span = rightmostMeshPoint - leftmostMeshPoint, middle = Vector2(leftmostMeshPoint) + span / 2.0f;
    auto& scaleRoot = targetPolygon->ScaleAnimationRoot();
    float pieceScale = scaleRoot.Scale().x;
    if (particleEffectTransform)
        particleEffectTransform->SetPosition(
            targetPolygon->FlightAnimationRoot().Position() + Vector3(middle * pieceScale, 0));
    if (trailRenderer) {
        float before = trailRenderer->StartWidth(), width = glm::length(span) * pieceScale;
        trailRenderer->SetWidth(width, before > 0 ? trailRenderer->EndWidth() * width / before : 0);
    }
    for (const auto& system : scalableSystems) system->GetTransform().SetLocalScale(pieceScale / maxBoardScale + 1);
}

void Trail::Update() {
    if (!targetPolygon) return DestroyTrail();
    Vector3 position = targetPolygon->FlightAnimationRoot().Position();
    movementDirection = position - lastPolygonPosition;
    lastPolygonPosition = position;
    if (shouldEmit) points.push_back({Engine::Time::Now(), position});
    RemoveOldPoints();
    if (isDestroyed || !shouldEmit) return;
    bool isFast = glm::length(movementDirection) >= MinDistanceToPlayTrail;
    if (isFast != isTrailEmiting && mainSystem) {
        if (isFast)
            mainSystem->Play();
        else
            mainSystem->Stop();
    }
    isTrailEmiting = isFast;
    if (isFast) DrawTrail();
}

void Trail::RemoveOldPoints() {
    std::erase_if(points, [&](const TrailPoint& point) { return Engine::Time::Now() - point.timeCreated > lifeTime; });
    if (!isDestroyed && points.empty()) DestroyTrail();
}

float Trail::DistanceToDirection(Vector3 point) const {
    Vector2 direction = Engine::Normalized(movementDirection),
            from = Vector2(point) - (Vector2(GetTransform().Position()) - movementDirection * 1000.0f);
    return std::abs(direction.x * from.y - direction.y * from.x);
}

// The trail is as wide as the piece looks from behind: it lies between the two corners that stand out most to the sides
// of the way.
void Trail::DrawTrail() {
    if (points.empty() || !targetPolygon->Mesh()) return;
    const auto& vertices = targetPolygon->Mesh()->Vertices();
    std::array<Vector3, 3> corners{vertices[0], vertices[1], vertices[2]};
    std::stable_sort(corners.begin(), corners.end(),
        [&](Vector3 a, Vector3 b) { return DistanceToDirection(a) > DistanceToDirection(b); });
    Vector3 a = corners[0], c = corners[2];
    float cosine = Engine::Normalized(movementDirection).x;
    bool isSwapped = cosine * a.x > cosine * c.x;
    leftmostMeshPoint = isSwapped ? c : a;
    rightmostMeshPoint = isSwapped ? a : c;
    RecalculateParticleSystems();
}

}
