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
}

void FragmentItem::ShowState() {
    face->Owner().SetActive(!completeAnimation->Owner().IsActive()); // the mark grows on a face of its own
    text->Owner().SetActive(!fragmentInfo->isComplete);
    completeLabel->Owner().SetActive(fragmentInfo->isComplete);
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

void FragmentItem::SetLook(float alpha, Engine::Vector3 scale, float nearness) {
    group->SetAlpha(alpha);
    moveTransform->SetLocalScale(scale);
    float signScale = std::max(1.0f, 0.8f / scale.y); // a smaller one couldn't be read
    text->GetTransform().SetLocalScale(signScale);
    completeLabel->GetTransform().SetLocalScale(signScale);
    face->SetColor(Engine::Lerp(Engine::Color::White, chosenColor, nearness));
    Engine::Color signColor = Engine::Lerp(color, Engine::Color::White, nearness);
    text->SetColor(signColor);
    completeLabel->SetColor(signColor);
}

}
