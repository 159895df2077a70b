#pragma once

#include <functional>

#include "engine/animation/Curve.h"
#include "engine/animation/Tween.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/Graphic.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/board/Polygon.h"
#include "game/board/PolygonData.h"

namespace Game {

// Waves that run out from a chosen piece in its own shape, or from a place as a circle.
class PolygonSelectedPulsar : public Engine::Component {
public:
    void InitializeWithInfo(Polygon& piece);
    void InitializeWithInfo(const Engine::Transform& place);
    void StopPulsar();

protected:
    void OnAwake() override;
    void OnDestroy() override { wave.Kill(); }

private:
    void StartPulsar();
    void SetDefaultLook();
    void SetVisible(bool value);
    Engine::Tween ScaleTo(float scale) const;
    Engine::Tween FadeTo(float alpha, float duration) const;

    Engine::Ref<Engine::Transform> scaledParent, currentShadowPolygon;
    Engine::Ref<Engine::MeshFilter> shadowPolygonMesh;
    Engine::Ref<Engine::MeshRenderer> shadowPolygonMeshRenderer;
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::Graphic> circleShadow;          // if there is one, it pulses instead of the piece's shape
    float tweenTime = 0, startDelay = 0, pauseTime = 0; // seconds
    float minScale = 0, maxScale = 0, minFade = 0, maxFade = 0;
    float fadeInPercentTime = 0, fadeOutPercentTime = 0; // parts of a wave's time
    Engine::Tween wave;

    DESCRIBE(PolygonSelectedPulsar, Engine::Component, scaledParent, currentShadowPolygon, shadowPolygonMesh,
        shadowPolygonMeshRenderer, material, circleShadow, tweenTime, startDelay, pauseTime, minScale, maxScale,
        minFade, maxFade, fadeInPercentTime, fadeOutPercentTime)
};

// Pulses over a piece, twice every few seconds, in a material of its own.
class PolygonGlow : public Engine::Component {
public:
    static Engine::Ref<PolygonGlow> Create(Engine::Transform& parent, Polygon& piece, Engine::Vector2 targetPosition);

    void SetGlow(float value) { material->SetFloat("_Alpha", value); }
    // The brightness of a pulse at time t. It starts at `a`, grows by `b`, and is at its brightest after `d` seconds.
    void SetGlow(float t, float a, float b, float d);

protected:
    void OnAwake() override;
    void OnEnable() override { StartRoutine(Glow()); }

private:
    Engine::Routine Glow();

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::Material> material;
    DESCRIBE(PolygonGlow, Engine::Component, meshFilter, meshRenderer)
};

// A shine over a piece of the picture. It destroys its object when it is over.
class PuzzlePolygonGlare : public Engine::Component, public Modules::General::IPoolCallback {
public:
    // The pieces that shine now.
    static const std::vector<int>& HittedIndexes() { return hittedIndexes; }
    void Initialize(const PolygonData& data, std::function<void()> callback);
    void OnReturnToPool() override;

protected:
    void OnEnable() override;
    void OnDestroy() override { OnReturnToPool(); }

private:
    Engine::Routine Shine(std::function<void()> callback);

    static inline std::vector<int> hittedIndexes;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Curve glareCurve;
    float glareDuration = 0; // seconds
    int hittedIndex = -1;
    DESCRIBE(PuzzlePolygonGlare, (Engine::Component, Modules::General::IPoolCallback), meshFilter, meshRenderer,
        glareCurve, glareDuration)
};

}
