#include "ui/screens/TransactionScreen.h"

#include "engine/scene/SceneObject.h"

namespace Game {

DESCRIBED(TransactionScreen)

void TransactionScreen::FadeTo(Engine::Color color, Engine::Action callback) {
    fade.Kill();
    Engine::Color from = fadeSprite->GetColor();
    fade = Engine::Tween::Progress(
        [this, from, color](float t) { fadeSprite->SetColor(Engine::Lerp(from, color, t)); }, time)
               .SetTarget(this)
               .OnComplete([this] {
                   if (!isUp) fadeSprite->Owner().SetActive(false);
               });
    if (callback) Engine::Sequence().AppendInterval(time).AppendCallback(std::move(callback)).SetTarget(this);
}

void TransactionScreen::Show(Engine::Action callback) {
    isUp = true;
    fadeSprite->Owner().SetActive(true);
    FadeTo(showColor, std::move(callback));
}

void TransactionScreen::Hide(Engine::Action callback) {
    isUp = false;
    FadeTo(hideColor, std::move(callback));
}

}
