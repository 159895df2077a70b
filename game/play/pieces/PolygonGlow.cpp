#include "game/play/pieces/PolygonGlow.h"

#include "engine/animation/Ease.h"
#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "game/common/CommonUtility.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Ref;

DESCRIBED(BaseGlow)
DESCRIBED(PolygonGlow)
DESCRIBED(PolygonGlowHint)

static constexpr float PulsePeak = 0.3f, PulseDuration = 0.7f, Pause = 5, StartOffset = -1.5f;

Ref<Engine::Material> BaseGlow::MaterialFrom(const char* path) {
    if (!material) material = ObjectCreator::Create(*Engine::Resources::Load<Engine::Material>(path));
    return material;
}

void BaseGlow::SetGlow(float t, float a, float b, float d) {
    SetGlow(t <= 0.3f * d ? Ease::Quart::EaseIn(t, a, b, d) : Ease::Quad::EaseOut(t, a, b, d));
}

Engine::Routine BaseGlow::Glow() {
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

Ref<PolygonGlow> PolygonGlow::Create(Engine::Transform& parent, Polygon& piece, Engine::Vector2 targetPosition) {
    auto glow = ObjectCreator::CreateObject<PolygonGlow>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::PolygonGlow), &parent.Owner());
    glow->GetTransform().SetPosition({targetPosition, -1});
    glow->meshFilter->SetSharedMesh(Utils::CreateMeshClone(piece.Mesh()));
    return glow;
}

void PolygonGlowHint::Initialize(Polygon& piece, Engine::Vector2 targetPosition, bool isInverse) {
    GetTransform().SetPosition({targetPosition, 20});
    meshFilter->SetSharedMesh(Utils::CreateMeshWithUV2(piece.Mesh()));
    Show({}, isInverse);
}

void PolygonGlowHint::Show(Engine::Action onShow, bool isInverse) {
    onCompleted = std::move(onShow);
    isInverseDirection = isInverse;
    Begin();
}

void PolygonGlowHint::Hide(Engine::Action onHided) {
    onCompleted = {};
    if (onHided) onHided();
}

void PolygonGlowHint::OnReturnToPool() { meshFilter->SetSharedMesh({}); }

void PolygonGlowHint::Begin() {
    StopAllRoutines();
    SetGlow(0);
    if (IsActiveAndEnabled()) StartRoutine(Play());
}

Engine::Routine PolygonGlowHint::Play() {
    float direction = isInverseDirection ? -1.0f : 1.0f;
    auto sweep = [this, direction](float offset) { Material()->SetFloat("_Offset", offset * direction); };
    sweep(StartOffset);
    co_await Engine::Seconds(delayBeforeShow);
    for (float time = 0; time <= showDuration; time += Engine::Time::Delta()) {
        SetGlow(time / showDuration);
        co_await Engine::NextFrame();
    }
    SetGlow(1);
    if (auto shown = std::exchange(onCompleted, {})) shown();
    for (float pause = delayBeforeFirstGlare;; pause = delayBeforeGlares) {
        co_await Engine::Seconds(pause);
        for (float offset = StartOffset; offset <= -StartOffset; offset += glareSpeed * Engine::Time::Delta()) {
            sweep(offset);
            co_await Engine::NextFrame();
        }
        sweep(StartOffset);
    }
}

}
