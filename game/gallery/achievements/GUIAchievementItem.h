#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "game/player/achievements/AchievementsManager.h"
#include "ui/controls/Widgets.h"

namespace Game {

// One achievement: its badge, its words and how far the player is. A stage that was reached is celebrated once.
class GUIAchievementItem : public Engine::Component {
public:
    void Initialize(std::shared_ptr<AchievementData> data);
    // Shows how far the player is, without a celebration.
    void RefreshData();
    void Show();
    // Puts on the badge of an achievement, whose figure may have a picture "Symbol".
    static void WearBadge(Engine::SkeletonAnimation& badge, const Achievement& achievement);
    const std::shared_ptr<AchievementData>& CachedAchievementData() const { return cachedAchievementData; }

protected:
    void OnEnable() override { fadeImage->SetAlpha(0); }
    void OnDisable() override { EndCelebration(); }

private:
    void EndCelebration();
    void PlayUnlock();
    void FadeFlash(float alpha, float wait, Engine::Action callback);

    Engine::Ref<Engine::TextGraphic> name, description, progress;
    Engine::Ref<ProgressBar> progressBar;
    Engine::Ref<Engine::Image> fadeImage; // the flash over the badge
    Engine::Ref<Engine::SkeletonAnimation> skeletonAnimation;
    float delay = 0.3f, fadeDuration = 0.25f, delayBeforeEffectDestroy = 3; // seconds
    Engine::Curve fadeCurve;
    std::string unlockIdleAnimation = "unlocked", lockedIdleAnimation = "locked", unlockAnimation = "unlock",
                lockedSkin = "Locked";
    Engine::Ref<Engine::Image> bar; // which fills the progress bar
    Engine::Color color, doneColor; // of the bar, also when nothing is left to reach

    std::shared_ptr<AchievementData> cachedAchievementData;
    Engine::Ref<Engine::SceneObject> updateEffect;
    DESCRIBE(GUIAchievementItem, Engine::Component, name, description, progress, progressBar, fadeImage,
        skeletonAnimation, delay, fadeDuration, delayBeforeEffectDestroy, fadeCurve, unlockIdleAnimation,
        lockedIdleAnimation, unlockAnimation, lockedSkin, bar, color, doneColor)
};

// The list of achievements, in as many columns as fit.
class AchievementsScrollController : public Engine::Component {
public:
    // Shows them from the top, and celebrates what is new.
    void Initialize(const std::vector<std::shared_ptr<AchievementData>>& datas);

private:
    Engine::Ref<Engine::ScrollRect> scroll;
    Engine::Ref<Engine::SceneObject> itemPrefab;
    std::vector<Engine::Ref<GUIAchievementItem>> items;
    DESCRIBE(AchievementsScrollController, Engine::Component, scroll, itemPrefab)
};

}
