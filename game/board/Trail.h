#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Game {

class Polygon;

// Dust and a ribbon behind a piece that is moved fast.
class Trail : public Engine::Component {
public:
    // The largest zoom of the level; the dust grows with the piece.
    static inline float maxBoardScale = 10;

    void Initialize(Engine::Ref<Polygon> piece, float seconds);
    void SetShouldEmit(bool value);
    void DestroyTrail() { Engine::Destroy(&Owner()); }

protected:
    void LateUpdate() override;

private:
    void RecalculateParticleSystems();

    Engine::Ref<Engine::Transform> particleEffectTransform;
    Engine::Ref<Engine::ParticleSystem> mainSystem;
    Engine::Ref<Engine::RibbonRenderer> trailRenderer;
    std::vector<Engine::Ref<Engine::ParticleSystem>> scalableSystems;

    Engine::Ref<Polygon> targetPolygon;
    float lifeTime = 0, lastEmission = 0; // how many seconds it outlasts its last emission, and when that was
    bool shouldEmit = false, isTrailEmiting = true;
    Engine::Vector2 direction{0, 1}; // in which it last moved fast
    Engine::Vector3 lastPolygonPosition{0};

    DESCRIBE(Trail, Engine::Component, particleEffectTransform, mainSystem, trailRenderer, scalableSystems)
};

}
