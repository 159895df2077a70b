#include "game/spare/PolygonSelectedPulsar.h"

#include "engine/ui/RectTransform.h"
#include "game/common/CommonUtility.h"

namespace Game {

using Engine::Tween;
using Engine::Vector3;

DESCRIBED(PolygonSelectedPulsar)

// Circles are drawn much larger than pieces.
static constexpr float CircleStartScale = 0.05f, CircleScale = 0.1f, CircleSize = 350, ShadowScale = 1.4f;

void PolygonSelectedPulsar::OnAwake() {
    if (shadowPolygonMeshRenderer) shadowPolygonMeshRenderer->SetSharedMaterial(material);
    SetDefaultLook();
}

void PolygonSelectedPulsar::SetDefaultLook() {
    if (shadowPolygonMeshRenderer && shadowPolygonMeshRenderer->SharedMaterial()) {
        shadowPolygonMeshRenderer->OwnMaterial()->SetColor("_Color", {1, 1, 1, 0});
        currentShadowPolygon->SetLocalScale(minScale);
    } else if (circleShadow) {
        circleShadow->SetAlpha(0);
        circleShadow->GetTransform().SetLocalScale(minScale * CircleStartScale);
    }
}

void PolygonSelectedPulsar::SetVisible(bool value) {
    if (currentShadowPolygon) currentShadowPolygon->Owner().SetActive(value);
    if (circleShadow) circleShadow->Owner().SetActive(value);
}

void PolygonSelectedPulsar::InitializeWithInfo(Polygon& piece) {
    wave.Kill();
    shadowPolygonMesh->SetSharedMesh(Utils::CreateMeshWithUV(piece.Mesh()));
    scaledParent->SetLocalScale(piece.Scale() * ShadowScale);
    scaledParent->SetPosition(piece.GetTransform().Position());
    StartPulsar();
}

void PolygonSelectedPulsar::InitializeWithInfo(const Engine::Transform& place) {
    wave.Kill();
    if (circleShadow) Engine::RectOf(*circleShadow).SetSizeDelta(Engine::Vector2(CircleSize));
    scaledParent->SetPosition(place.Position());
    StartPulsar();
}

Tween PolygonSelectedPulsar::ScaleTo(float scale) const {
    auto& shape = circleShadow ? circleShadow->GetTransform() : *currentShadowPolygon;
    return Tween::Scale(&shape, Vector3(circleShadow ? scale * CircleScale : scale), tweenTime);
}

Tween PolygonSelectedPulsar::FadeTo(float alpha, float duration) const {
    if (circleShadow) return Tween::Fade(circleShadow, alpha, duration);
    auto shadow = shadowPolygonMeshRenderer->OwnMaterial();
    return Tween::To<float>([shadow] { return shadow->GetColor("_Color").a; },
        [shadow](float value) {
            shadow->SetColor("_Color", {1, 1, 1, value});
        },
        alpha, duration);
}

void PolygonSelectedPulsar::StartPulsar() {
    SetDefaultLook();
    SetVisible(true);
    Engine::Sequence next;
    next.Insert(startDelay, ScaleTo(maxScale)).Insert(startDelay, FadeTo(maxFade, tweenTime * fadeInPercentTime));
    next.Insert(startDelay + tweenTime * (1 - fadeOutPercentTime), FadeTo(minFade, tweenTime * fadeOutPercentTime));
    wave =
        next.AppendInterval(pauseTime).AppendCallback([this] { SetVisible(false); }).SetTarget(this).OnComplete([this] {
            StartPulsar();
        });
}

void PolygonSelectedPulsar::StopPulsar() {
    SetVisible(false);
    wave.Kill();
}

}
