#pragma once

#include "engine/graphics/Renderer.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/Polygon.h"

namespace Game {

// A triangle that glows, with a material of its own.
class BaseGlow : public Engine::Component {
public:
    void SetGlow(float value) { Material()->SetFloat("_Alpha", value); }
    // The brightness of a pulse at time t. It starts at `a`, grows by `b`, and is at its brightest after `d` seconds.
    void SetGlow(float t, float a, float b, float d);

protected:
    void OnAwake() override { meshRenderer->SetSharedMaterial(Material()); }
    virtual Engine::Ref<Engine::Material> Material() { return MaterialFrom("Materials/PolygonGlow"); }
    // Answers the glow's own copy of the material, which the first call makes.
    Engine::Ref<Engine::Material> MaterialFrom(const char* path);
    // From now on the triangle pulses twice every few seconds.
    void StartEffect() { StartRoutine(Glow()); }

    Engine::Ref<Engine::MeshRenderer> meshRenderer;

private:
    Engine::Routine Glow();
    Engine::Ref<Engine::Material> material;
    DESCRIBE(BaseGlow, Engine::Component, meshRenderer)
};

// Pulses over a piece.
class PolygonGlow : public BaseGlow {
public:
    static Engine::Ref<PolygonGlow> Create(Engine::Transform& parent, Polygon& piece, Engine::Vector2 targetPosition);

protected:
    void OnStart() override { StartEffect(); }

private:
    Engine::Ref<Engine::MeshFilter> meshFilter;
    DESCRIBE(PolygonGlow, BaseGlow, meshFilter)
};

// Marks the place of the tray's current piece on the board: it fades in, then a band of light sweeps over it again and
// again.
class PolygonGlowHint : public BaseGlow, public Modules::General::IPoolCallback {
public:
    void Initialize(Polygon& piece, Engine::Vector2 targetPosition, bool isInverseDirection = false);
    // Calls back when it has faded in.
    void Show(Engine::Action onShow, bool isInverseDirection);
    // Calls back at once, in place of whoever waits for the fading in. The hint itself is seen until it goes back to
    // its pool.
    void Hide(Engine::Action onHided);
    void OnReturnToPool() override;

protected:
    void OnEnable() override { Begin(); }
    Engine::Ref<Engine::Material> Material() override { return MaterialFrom("Materials/PolygonGlowHint"); }

private:
    void Begin();
    Engine::Routine Play();

    Engine::Ref<Engine::MeshFilter> meshFilter;
    float delayBeforeShow = 0.5f, showDuration = 0.2f, delayBeforeFirstGlare = 0.2f,
          delayBeforeGlares = 0.2f; // seconds
    float glareSpeed = 0;           // of the band of light, which crosses the piece from -1.5 to 1.5
    Engine::Action onCompleted;
    bool isInverseDirection = false;

    DESCRIBE(PolygonGlowHint, (BaseGlow, Modules::General::IPoolCallback), meshFilter, delayBeforeShow, showDuration,
        delayBeforeFirstGlare, delayBeforeGlares, glareSpeed)
};

}
