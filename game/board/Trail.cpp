#include "game/board/Trail.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "game/board/Polygon.h"

namespace Game {

using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(Trail)

static constexpr float TrailRootOffset = 10, MinDistanceToPlayTrail = 12, RibbonOpacity = 0.7f;

void Trail::Initialize(Engine::Ref<Polygon> piece, float seconds) {
    targetPolygon = piece;
    lifeTime = seconds;
    GetTransform().SetPosition(GetTransform().Position() + Vector3(0, 0, TrailRootOffset));
    lastPolygonPosition = piece->FlightAnimationRoot().Position();
    if (trailRenderer) {
        Engine::Color color = piece->PolygonData()->Color;
        trailRenderer->SetColors({color.r, color.g, color.b, RibbonOpacity}, {color.r, color.g, color.b, 0});
    }
    RecalculateParticleSystems();
}

void Trail::SetShouldEmit(bool value) {
    if (value == shouldEmit) return;
    shouldEmit = isTrailEmiting = value;
    if (!mainSystem) return;
    if (value)
        mainSystem->Play();
    else
        mainSystem->Stop();
}

// The trail is as wide as the piece looks from behind.
void Trail::RecalculateParticleSystems() {
    const auto& corners = targetPolygon->PolygonData()->Vertices;
    Vector2 side(-direction.y, direction.x);
    float low = 0, high = 0;
    for (Vector2 corner : corners) {
        low = std::min(low, glm::dot(corner, side));
        high = std::max(high, glm::dot(corner, side));
    }
    float pieceScale = targetPolygon->ScaleAnimationRoot().Scale().x;
    if (particleEffectTransform)
        particleEffectTransform->SetPosition(
            targetPolygon->FlightAnimationRoot().Position() + Vector3(side * (low + high) / 2.0f * pieceScale, 0));
    if (trailRenderer) {
        float before = trailRenderer->StartWidth(), width = (high - low) * pieceScale;
        trailRenderer->SetWidth(width, before > 0 ? trailRenderer->EndWidth() * width / before : 0);
    }
    for (const auto& system : scalableSystems) system->GetTransform().SetLocalScale(pieceScale / maxBoardScale + 1);
}

void Trail::LateUpdate() {
    if (!targetPolygon || !targetPolygon->Owner().IsActiveInHierarchy()) return DestroyTrail();
    Vector3 position = targetPolygon->FlightAnimationRoot().Position();
    Vector2 movement = position - lastPolygonPosition;
    lastPolygonPosition = position;
    if (shouldEmit) lastEmission = Engine::Time::Now();
    if (Engine::Time::Now() - lastEmission > lifeTime) DestroyTrail();
    bool isFast = shouldEmit && glm::length(movement) >= MinDistanceToPlayTrail;
    if (isFast != isTrailEmiting && mainSystem) {
        if (isFast)
            mainSystem->Play();
        else
            mainSystem->Stop();
    }
    isTrailEmiting = isFast;
    if (isFast) direction = Engine::Normalized(movement);
    RecalculateParticleSystems();
}

}
