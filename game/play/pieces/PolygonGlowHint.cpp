#include "game/play/pieces/PolygonGlowHint.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "game/common/CommonUtility.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(PolygonGlowHint)

static constexpr float StartOffset = -1.5f;

void PolygonGlowHint::OnAwake() {
    material = ObjectCreator::Create(*Engine::Resources::Load<Engine::Material>("Materials/PolygonGlowHint"));
    meshRenderer->SetSharedMaterial(material);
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
    material->SetFloat("_Alpha", 0);
    if (IsActiveAndEnabled()) StartRoutine(Play());
}

Engine::Routine PolygonGlowHint::Play() {
    float direction = isInverseDirection ? -1.0f : 1.0f;
    auto sweep = [this, direction](float offset) { material->SetFloat("_Offset", offset * direction); };
    sweep(StartOffset);
    co_await Engine::Seconds(delayBeforeShow);
    for (float time = 0; time <= showDuration; time += Engine::Time::Delta()) {
        material->SetFloat("_Alpha", time / showDuration);
        co_await Engine::NextFrame();
    }
    material->SetFloat("_Alpha", 1);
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
