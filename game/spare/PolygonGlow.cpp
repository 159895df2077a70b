#include "game/spare/PolygonGlow.h"

#include "engine/animation/Ease.h"
#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "game/spare/CommonHelpers.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(PolygonGlow)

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

}
