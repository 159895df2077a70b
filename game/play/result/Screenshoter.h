#pragma once

#include "engine/graphics/Camera.h"

namespace Game {

// Photographs what lies in its rectangle as a square picture with the game's mark.
class Screenshoter : public Engine::Component {
public:
    static constexpr int Size = 1080;
    // Answers the same texture at every call, with a new picture in it.
    Engine::Ref<Engine::Texture> Take();

protected:
    void OnAwake() override;

private:
    Engine::Ref<Engine::Camera> pictureCamera;
    Engine::Ref<Engine::SceneObject> watermark; // only the photograph shows it
    Engine::Ref<Engine::RenderTexture> target;
    Engine::Ref<Engine::Texture> texture;
    DESCRIBE(Screenshoter, Engine::Component, Engine::Named(pictureCamera, "camera"), watermark)
};

}
