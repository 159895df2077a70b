#include "game/gallery/achievements/GUIAchievementItem.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/scene/Scene.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Tween;

DESCRIBED(GUIAchievementItem)
DESCRIBED(AchievementsScrollController)

void GUIAchievementItem::Initialize(std::shared_ptr<AchievementData> data) {
    EndCelebration();
    cachedAchievementData = std::move(data);
    WearBadge(*skeletonAnimation, cachedAchievementData->CachedAchievement());
}

void GUIAchievementItem::WearBadge(Engine::SkeletonAnimation& badge, const Achievement& achievement) {
    badge.SetData(achievement.skeletonDataAsset);
    for (const auto& image : badge.Owner().GetComponentsBelow<Engine::RawImage>(true))
        if (image->Name() == "Symbol") image->SetTexture(achievement.symbol);
}

void GUIAchievementItem::EndCelebration() {
    Tween::KillTarget(fadeImage.Get());
    fadeImage->SetAlpha(0);
    Tween::KillTarget(this);
    Engine::Destroy(std::exchange(updateEffect, {}));
}

void GUIAchievementItem::RefreshData() {
    const AchievementData& data = *cachedAchievementData;
    const Achievement& achievement = data.CachedAchievement();
    bool isNeedUnlock = data.IsFirstStateComplete() && !data.WasShownInGallery();
    // A stage that is about to be celebrated is still shown as the one to reach.
    int stage = isNeedUnlock ? data.CurrentState() - 1 : data.CurrentState(),
        target = achievement.GetTargetProgressForState(stage);
    skeletonAnimation->SetSkin(
        data.IsFirstStateComplete() ? achievement.GetSkinForState(data.CurrentState()) : lockedSkin);
    name->SetText(achievement.name);
    description->SetText(achievement.GetDescriptionForState(stage));
    progress->SetText(std::to_string(std::min(data.CurrentProgress(), target)) + "/" + std::to_string(target));
    progressBar->FillAmount(static_cast<float>(data.CurrentProgress()) / std::max(static_cast<float>(target), 0.01f));
    bar->SetColor(!isNeedUnlock && data.CurrentProgress() >= target ? doneColor : color);
}

void GUIAchievementItem::Show() {
    RefreshData();
    AchievementData& data = *cachedAchievementData;
    if (!data.IsFirstStateComplete()) return skeletonAnimation->Loop(lockedIdleAnimation);
    if (data.WasShownInGallery()) return skeletonAnimation->Loop(unlockIdleAnimation);
    PlayUnlock();
    data.SetWasShownInGallery(true);
    data.SetWasPopupShown(true);
}

void GUIAchievementItem::PlayUnlock() {
    const Achievement& achievement = cachedAchievementData->CachedAchievement();
    int stage = cachedAchievementData->CurrentState();
    if (stage == 1) {
        skeletonAnimation->Play(unlockAnimation);
        skeletonAnimation->QueueLoop(unlockIdleAnimation);
    } else {
        skeletonAnimation->SetSkin(achievement.GetSkinForState(stage - 1));
        skeletonAnimation->Loop(unlockIdleAnimation);
    }
    FadeFlash(1, delay, [this, skin = achievement.GetSkinForState(stage)] {
        skeletonAnimation->Clear();
        skeletonAnimation->SetSkin(skin);
        skeletonAnimation->Loop(unlockIdleAnimation);
        FadeFlash(0, 0, {});
    });
    Tween::Progress([](float) {}, delay).SetTarget(this).OnComplete([this] {
        auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::AchievementUpdate);
        if (!prefab) return;
        updateEffect = ObjectCreator::CreateObject(prefab, &skeletonAnimation->Owner());
        Engine::Destroy(updateEffect, delayBeforeEffectDestroy);
    });
}

void GUIAchievementItem::FadeFlash(float alpha, float wait, Engine::Action callback) {
    Tween::Fade(fadeImage, alpha, fadeDuration).SetDelay(wait).SetEase(fadeCurve).OnComplete(std::move(callback));
}

void AchievementsScrollController::Initialize(const std::vector<std::shared_ptr<AchievementData>>& datas) {
    while (items.size() < datas.size())
        items.push_back(ObjectCreator::CreateObject<GUIAchievementItem>(itemPrefab, &scroll->Content()->Owner()));
    for (; items.size() > datas.size(); items.pop_back()) Engine::Destroy(&items.back()->Owner());
    for (std::size_t i = 0; i < datas.size(); i++) {
        items[i]->Initialize(datas[i]);
        items[i]->Show();
    }
    scroll->StopMovement();
    scroll->SetNormalizedPosition(1, 1);
}

}
