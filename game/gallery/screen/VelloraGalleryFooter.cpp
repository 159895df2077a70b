#include "game/gallery/screen/VelloraGalleryFooter.h"

#include "framework/general/scheduling/Scheduler.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(MenuButton)
DESCRIBED(VelloraGalleryFooter)

void MenuButton::Animate(const std::string& clip, float scale, float duration) {
    scaling.Complete();
    if (skeletonAnimation) skeletonAnimation->Play(clip);
    scaling = Engine::Tween::Scale(scalingRoot, Engine::Vector3(scale), duration);
}

void MenuButton::Choose(float scale, float duration) {
    Animate(activate, scale, duration);
    if (effectType != EffectType::None && effectRoot)
        Modules::General::Scheduler::Instance()->CallMethodWithDelay(
            this, Engine::Bind(this, &MenuButton::PlayOpenEffect), effectPlayDelay);
}

void MenuButton::PlayOpenEffect() {
    if (auto prefab = ContentStorage::Instance()->PrefabByType(effectType))
        ObjectCreator::TakeFromPool(prefab, &effectRoot->Owner());
}

void VelloraGalleryFooter::OnAwake() {
    for (const auto& button : menuButtons) button->SetScale(defaultButtonScale);
}

Engine::Ref<MenuButton> VelloraGalleryFooter::GetMenuButtonByGalleryType(GalleryType type) const {
    for (const auto& button : menuButtons)
        if (button->GalleryType() == type) return button;
    return {};
}

void VelloraGalleryFooter::SetButton(GalleryType from, GalleryType to) {
    if (auto button = GetMenuButtonByGalleryType(from)) button->Unchoose(defaultButtonScale, buttonScaleDuration);
    if (auto button = GetMenuButtonByGalleryType(to)) button->Choose(buttonScale, buttonScaleDuration);
}

}
