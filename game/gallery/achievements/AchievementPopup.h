#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/player/achievements/AchievementsManager.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Announces what was achieved since the last time, all at once. Its button leads to the list of all; the one that
// closes it works once the badge shines.
class AchievementPopup : public TemporaryPopup {
public:
    static inline Engine::EventOf<AchievementPopup> OnAchievementClick;
    // Adds one; the first has its badge shown.
    void Initialize(std::shared_ptr<AchievementData> data);
    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;

protected:
    void OnEnable() override;

private:
    void Button_OnClick();
    void FindNews();
    void Celebrate();

    Engine::Ref<Engine::TextGraphic> name, description;
    Engine::Ref<Engine::SkeletonAnimation> skeletonAnimation;
    std::string idleAnimation = "unlocked";
    Engine::Ref<Engine::SceneObject> effectsRoot;
    Engine::Ref<Engine::CanvasGroup> shineEffect; // rays behind the badge
    float shineStartDelay = 0.5f, fadeInTime = 1; // seconds
    Engine::Ref<Engine::Button> button;
    std::vector<std::shared_ptr<AchievementData>> news;
    DESCRIBE(AchievementPopup, TemporaryPopup, name, description, skeletonAnimation, idleAnimation, effectsRoot,
        shineEffect, shineStartDelay, fadeInTime, button)
};

}
