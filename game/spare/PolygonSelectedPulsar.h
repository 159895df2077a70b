#pragma once

#include "engine/animation/Tween.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/Graphic.h"
#include "game/board/Polygon.h"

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

}
