#include "game/play/layers/FragmentItem.h"

#include "game/common/GameNames.h"
#include "platform/device/sound/SoundManager.h"

namespace Game {

DESCRIBED(FragmentItem)

void FragmentItem::OnAwake() {
    completeAnimation->Owner().SetActive(false);
    button->OnClick += [this] {
        Modules::General::SoundManager::Instance()->PlaySound(AudioKeys::UI::UI_CLICK);
        if (onPressed) onPressed(LayerIdx());
    };
    completeAnimation->OnComplete += [this](const std::string&) { StopAnimation(); };
}

void FragmentItem::Initialize(std::shared_ptr<FragmentInfo> info, std::function<void(int)> onClick) {
    fragmentInfo = std::move(info);
    onPressed = std::move(onClick);
    text->SetText(std::to_string(LayerIdx() + 1));
    StopAnimation();
    flight.Kill();
    moveTransform->SetLocalPosition({0, 0, 0});
    visibility = 1;
}

void FragmentItem::ShowState() {
    bool isAnimated = completeAnimation->Owner().IsActive();
    openRoot->SetActive(!isAnimated && !fragmentInfo->isComplete);
    completeLabel->SetActive(!isAnimated && fragmentInfo->isComplete);
}

void FragmentItem::SetAnimation() {
    completeAnimation->Owner().SetActive(true);
    ShowState();
    completeAnimation->Play("appear");
}

void FragmentItem::StopAnimation() {
    completeAnimation->Owner().SetActive(false);
    ShowState();
}

void FragmentItem::StartHideSequence(Engine::Vector2 target, float seconds) {
    Fly(GetTransform().ToLocal({target, 0}), 0, seconds);
}

void FragmentItem::Fly(Engine::Vector3 place, float newVisibility, float seconds) {
    Engine::Vector3 start = moveTransform->LocalPosition();
    float before = visibility;
    flight.Kill();
    flight = Engine::Tween::Progress(
        [=, this](float t) {
            moveTransform->SetLocalPosition(start + (place - start) * t);
            visibility = Engine::Lerp(before, newVisibility, t);
        },
        seconds)
                 .SetTarget(this);
}

void FragmentItem::SetLook(float alpha, float scale) {
    group->SetAlpha(alpha * visibility);
    moveTransform->SetLocalScale(scale);
}

}
