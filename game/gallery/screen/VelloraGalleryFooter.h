#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "game/pictures/GalleryManager.h"
#include "ui/controls/Buttons.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// The button of one page of the gallery.
class MenuButton : public Engine::Component {
public:
    Engine::EventOf<MenuButton, MenuButton&> OnButtonClicked;

    Game::GalleryType GalleryType() const { return openGalleryType; }
    // A mark for what is new on the page, if the button has one.
    void SetNotificationShown(bool value) {
        if (notification) notification->SetActive(value);
    }
    void Choose(float scale, float duration);
    void Unchoose(float scale, float duration) { Animate(disable, scale, duration); }
    void SetScale(float scale) { scalingRoot->SetLocalScale(scale); }

protected:
    void OnEnable() override { Listen(GetComponent<Engine::Button>()->OnClick, &MenuButton::Button_OnClick); }

private:
    void Button_OnClick() { OnButtonClicked(*this); }
    void Animate(const std::string& clip, float scale, float duration);
    void PlayOpenEffect();

    Game::GalleryType openGalleryType{};
    EffectType effectType{};
    float effectPlayDelay = 0; // seconds
    Engine::Ref<Engine::Transform> effectRoot, scalingRoot;
    Engine::Ref<Engine::SceneObject> notification;
    Engine::Ref<Engine::SkeletonAnimation> skeletonAnimation;
    std::string activate = "activate", disable = "disable";
    Engine::Tween scaling;
    DESCRIBE(MenuButton, Engine::Component, openGalleryType, effectType, effectPlayDelay, effectRoot, scalingRoot,
        notification, skeletonAnimation, activate, disable)
};

// The row of the pages' buttons; the one of the page that is shown is larger.
class VelloraGalleryFooter : public Engine::Component {
public:
    void SetButton(GalleryType from, GalleryType to);
    Engine::Ref<MenuButton> GetMenuButtonByGalleryType(GalleryType type) const;

protected:
    void OnAwake() override;

private:
    std::vector<Engine::Ref<MenuButton>> menuButtons;
    float defaultButtonScale = 1, buttonScale = 1.5f, buttonScaleDuration = 0.25f;
    DESCRIBE(VelloraGalleryFooter, Engine::Component, menuButtons, defaultButtonScale, buttonScale, buttonScaleDuration)
};

}
