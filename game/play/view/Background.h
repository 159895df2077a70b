#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// What lies behind the board. A second camera sees the placed pieces, and they throw a soft shadow on it that moves
// away as the player zooms in.
class Background : public Engine::Component {
public:
    static Engine::Ref<Background> Instance() { return instance; }

    void SetShadowScaleFactor(float factor);

protected:
    void OnAwake() override { instance = this; }
    void OnEnable() override;
    void OnStart() override;

private:
    void FitScreen();
    void HearScreen(GuiScreenType type);

    static inline Engine::Ref<Background> instance;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::Camera> shadowCamera;
    int shadowDownsample = 2; // how often the screen's size is halved for the shadow's texture
    Engine::Vector2 shadowOffset{5, 30};

    DESCRIBE(Background, Engine::Component, meshFilter, meshRenderer, shadowCamera, shadowDownsample, shadowOffset)
};

}
