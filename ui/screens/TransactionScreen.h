#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"

namespace Game {

// A cover over everything while screens change.
class TransactionScreen : public Engine::Component {
public:
    // Every callback comes after the time of its fade, whatever has been asked for since.
    void Show(Engine::Action callback = {});
    void Hide(Engine::Action callback = {});

private:
    void FadeTo(Engine::Color color, Engine::Action callback);

    Engine::Ref<Engine::Image> fadeSprite;
    Engine::Color showColor, hideColor{0, 0, 0, 0};
    float time = 0.5f;
    Engine::Tween fade;
    bool isUp = false;
    DESCRIBE(TransactionScreen, Engine::Component, fadeSprite, showColor, hideColor, time)
};

}
