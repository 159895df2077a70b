#include "game/play/pieces/PolygonGlowHint.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(PolygonGlowHint)

static constexpr float StartOffset = -1.5f;

void PolygonGlowHint::OnAwake() {
    material = ObjectCreator::Create(*Engine::Resources::Load<Engine::Material>("Materials/PolygonGlowHint"));
    meshRenderer->SetSharedMaterial(material);
}

void PolygonGlowHint::Initialize(Polygon& piece, Engine::Vector2 targetPosition) {
    GetTransform().SetPosition({targetPosition, 20});
    meshFilter->SetSharedMesh(Polygon::CreateMeshPolygonStatic(*piece.PolygonData()));
    Begin();
}

void PolygonGlowHint::Hide() {
    StopAllRoutines();
    Engine::Tween::Progress(
        [this, alpha = material->GetFloat("_Alpha")](float t) { material->SetFloat("_Alpha", alpha * (1 - t)); },
        showDuration)
        .SetTarget(this)
        .OnComplete([this] { Modules::General::ObjectPoolHelper::ReturnToPool(&Owner()); });
}

void PolygonGlowHint::OnReturnToPool() { meshFilter->SetSharedMesh({}); }

void PolygonGlowHint::Begin() {
    StopAllRoutines();
    material->SetFloat("_Alpha", 0);
    if (IsActiveAndEnabled()) StartRoutine(Play());
}

Engine::Routine PolygonGlowHint::Play() {
    material->SetFloat("_Offset", StartOffset);
    co_await Engine::Seconds(delayBeforeShow);
    for (float time = 0; time <= showDuration; time += Engine::Time::Delta()) {
        material->SetFloat("_Alpha", time / showDuration);
        co_await Engine::NextFrame();
    }
    material->SetFloat("_Alpha", 1);
    for (float pause = delayBeforeFirstGlare;; pause = delayBeforeGlares) {
        co_await Engine::Seconds(pause);
        for (float offset = StartOffset; offset <= -StartOffset; offset += glareSpeed * Engine::Time::Delta()) {
            material->SetFloat("_Offset", offset);
            co_await Engine::NextFrame();
        }
        material->SetFloat("_Offset", StartOffset);
    }
}

}
