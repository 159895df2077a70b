#include "game/spare/PieceLights.h"

#include <algorithm>

#include "engine/animation/Ease.h"
#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"
#include "game/common/CommonUtility.h"
#include "game/spare/CommonHelpers.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Tween;
using Engine::Vector3;

DESCRIBED(PolygonSelectedPulsar)
DESCRIBED(PolygonGlow)
DESCRIBED(PuzzlePolygonGlare)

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
    }
    if (circleShadow) {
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
    if (shadowPolygonMesh) shadowPolygonMesh->SetSharedMesh(Utils::CreateMeshWithUV(piece.Mesh()));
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

static constexpr float PulsePeak = 0.3f, PulseDuration = 0.7f, Pause = 5;

Engine::Ref<PolygonGlow> PolygonGlow::Create(Engine::Transform& parent, Polygon& piece, Engine::Vector2 place) {
    auto glow = ObjectCreator::CreateObject<PolygonGlow>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::PolygonGlow), &parent.Owner());
    glow->GetTransform().SetPosition({place, -1});
    glow->meshFilter->SetSharedMesh(Utils::CreateMeshClone(piece.Mesh()));
    return glow;
}

void PolygonGlow::OnAwake() {
    material = ObjectCreator::Create(*Engine::Resources::Load<Engine::Material>("Materials/PolygonGlow"));
    meshRenderer->SetSharedMaterial(material);
}

void PolygonGlow::SetGlow(float t, float a, float b, float d) {
    SetGlow(t <= 0.3f * d ? Ease::Quart::EaseIn(t, a, b, d) : Ease::Quad::EaseOut(t, a, b, d));
}

Engine::Routine PolygonGlow::Glow() {
    for (;;) {
        for (int pulse = 0; pulse < 2; pulse++) {
            for (float t = 0; t <= PulseDuration; t += Engine::Time::Delta()) {
                SetGlow(t, 0, 1, PulsePeak);
                co_await Engine::NextFrame();
            }
        }
        SetGlow(0);
        co_await Engine::Seconds(Pause);
    }
}

void PuzzlePolygonGlare::OnEnable() {
    meshRenderer->ChangeValues().Set("_Offset", -1.0f);
    meshRenderer->ChangeValues().Set("_Shine", 0.0f);
}

void PuzzlePolygonGlare::Initialize(const PolygonData& data, std::function<void()> callback) {
    hittedIndex = data.PolygonId;
    hittedIndexes.push_back(hittedIndex);
    meshFilter->SetSharedMesh(Polygon::CreateMeshPolygonStatic(data));
    StartRoutine(Shine(std::move(callback)));
}

Engine::Routine PuzzlePolygonGlare::Shine(std::function<void()> callback) {
    for (float t = 0; t < glareDuration; t += Engine::Time::Delta()) {
        meshRenderer->ChangeValues().Set("_Shine", glareCurve.Evaluate(t));
        co_await Engine::NextFrame();
    }
    if (callback) callback();
    Engine::Destroy(&Owner());
}

void PuzzlePolygonGlare::OnReturnToPool() {
    if (auto found = std::find(hittedIndexes.begin(), hittedIndexes.end(), std::exchange(hittedIndex, -1));
        found != hittedIndexes.end())
        hittedIndexes.erase(found);
    meshFilter->SetSharedMesh({});
}

}
