#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/player/achievements/AchievementsManager.h"
#include "ui/controls/Widgets.h"
#include "ui/scroll/TorvikScroller.h"

namespace Game {

// One achievement: its badge, its words and how far the player is. A stage that was reached is celebrated once.
class GUIAchievementItem : public Engine::Component {
public:
    void Initialize(std::shared_ptr<AchievementData> data);
    // Shows how far the player is, without a celebration.
    void RefreshData();
    void Show();
    const std::shared_ptr<AchievementData>& CachedAchievementData() const { return cachedAchievementData; }

protected:
    void OnEnable() override { fadeImage->SetAlpha(0); }
    void OnDisable() override;

private:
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
    float fillBorder = 0.3f; // from here on the progress stands on the bar
    Engine::Color defaultColor = Engine::Color::White, filledColor = Engine::Color::White;

    std::shared_ptr<AchievementData> cachedAchievementData;
    Engine::Ref<Engine::SceneObject> updateEffect;
    DESCRIBE(GUIAchievementItem, Engine::Component, name, description, progress, progressBar, fadeImage,
        skeletonAnimation, delay, fadeDuration, delayBeforeEffectDestroy, fadeCurve, unlockIdleAnimation,
        lockedIdleAnimation, unlockAnimation, lockedSkin, fillBorder, defaultColor, filledColor)
};

class AchievementsScrollCellView : public TorvikScrollerCellView {
public:
    Engine::Ref<GUIAchievementItem> Item() const { return item; }

private:
    Engine::Ref<GUIAchievementItem> item;
    DESCRIBE(AchievementsScrollCellView, TorvikScrollerCellView, item)
};

// The list of achievements.
class AchievementsScrollController : public Engine::Component, public ITorvikScrollerDelegate {
public:
    void Initialize(std::vector<std::shared_ptr<AchievementData>> datas);
    int GetNumberOfCells(TorvikScroller&) override { return static_cast<int>(achievementDatas.size()); }
    float GetCellViewSize(TorvikScroller& scroller, int dataIndex) override;
    Engine::Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& scroller, int dataIndex, int cellIndex) override;

private:
    Engine::Ref<TorvikScroller> scroll;
    Engine::Ref<Engine::SceneObject> cellView;
    std::vector<std::shared_ptr<AchievementData>> achievementDatas;
    DESCRIBE(AchievementsScrollController, Engine::Component, scroll, cellView)
};

}
