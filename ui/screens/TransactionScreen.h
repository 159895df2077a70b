#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"

namespace Game {

// The last picture of a screen that goes. It covers everything while the next screen is made, and turns into that. Who
// knows his way may press what comes before he sees it.
class TransactionScreen : public Engine::Component {
public:
    void Show(Engine::Action callback = {});
    // Every callback comes after the time of the fade, whatever has been asked for since.
    void Hide(Engine::Action callback = {});
    bool IsSeen() const { return fadeSprite->Owner().IsActive(); }

private:
    Engine::Routine FadeOutSoon(Engine::Action callback);
    void FadeOut(Engine::Action callback);

    Engine::Ref<Engine::RawImage> fadeSprite;
    float time = 0.5f; // seconds
    Engine::Tween fade;
    bool isUp = false;
    DESCRIBE(TransactionScreen, Engine::Component, fadeSprite, time)
};

}
