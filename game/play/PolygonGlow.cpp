#include "game/play/PolygonGlow.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/app/CommonUtility.h"

namespace Game {

static constexpr float StartOffset = -1.5f;

void PolygonGlowHint::Initialize(Polygon& piece, Engine::Vector2 targetPosition) {
    GetTransform().SetPosition({targetPosition, 20});
    meshFilter->SetSharedMesh(Utils::CreateMeshWithUV2(piece.Mesh()));
}

void PolygonGlowHint::OnReturnToPool() {
    if (auto mesh = meshFilter->SharedMesh()) Engine::Destroy(mesh);
    meshFilter->SetSharedMesh({});
}

void PolygonGlowHint::OnEnable() {
    Write("_Alpha", 0);
    Write("_Offset", StartOffset);
    StartRoutine(Play());
}

Engine::Routine PolygonGlowHint::Play() {
    co_await Engine::Seconds(delayBeforeShow);
    for (float time = 0; time <= showDuration; time += Engine::Time::Delta()) {
        Write("_Alpha", time / showDuration);
        co_await Engine::NextFrame();
    }
    Write("_Alpha", 1);
    for (float pause = delayBeforeFirstGlare;; pause = delayBeforeGlares) {
        co_await Engine::Seconds(pause);
        for (float offset = StartOffset; offset <= -StartOffset; offset += glareSpeed * Engine::Time::Delta()) {
            Write("_Offset", offset);
            co_await Engine::NextFrame();
        }
        Write("_Offset", StartOffset);
    }
}

}
