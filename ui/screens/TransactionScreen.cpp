#include "ui/screens/TransactionScreen.h"

#include "engine/graphics/Graphics.h"
#include "engine/scene/SceneObject.h"

namespace Game {

DESCRIBED(TransactionScreen)

void TransactionScreen::Show(Engine::Action callback) {
    fade.Kill();
    if (!std::exchange(isUp, true)) fadeSprite->SetTexture(Engine::Graphics::CopyFrame());
    fadeSprite->SetAlpha(1);
    fadeSprite->Owner().SetActive(true);
    if (callback) callback();
}

void TransactionScreen::Hide(Engine::Action callback) {
    isUp = false;
    fade.Kill();
    // A cover that fades its own object sleeps now.
    if (Owner().IsActiveInHierarchy())
        StartRoutine(FadeOutSoon(std::move(callback)));
    else
        FadeOut(std::move(callback));
}

Engine::Routine TransactionScreen::FadeOutSoon(Engine::Action callback) {
    // The frame in which a screen was made is long, and the fade would begin in its middle.
    for (int frame = 0; frame < 2; frame++) co_await Engine::NextFrame();
    FadeOut(std::move(callback));
}

void TransactionScreen::FadeOut(Engine::Action callback) {
    fade.Kill();
    if (!isUp)
        fade = Engine::Tween::Fade(fadeSprite, 0, time).OnComplete([sprite = fadeSprite] {
            sprite->Owner().SetActive(false);
            sprite->SetTexture({});
        });
    Engine::Sequence().AppendInterval(time).AppendCallback(std::move(callback)).SetTarget(this);
}

}
