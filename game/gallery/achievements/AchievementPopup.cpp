#include "game/gallery/achievements/AchievementPopup.h"

#include "engine/core/Time.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "game/gallery/achievements/GUIAchievementItem.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(AchievementPopup)

void AchievementPopup::OnEnable() {
    TemporaryPopup::OnEnable();
    Listen(button->OnClick, &AchievementPopup::Button_OnClick);
}

// It may have waited behind another popup, so it looks for itself what there is to tell.
void AchievementPopup::FindNews() {
    if (auto achievements = AchievementsManager::InstanceIfExist())
        for (const auto& data : achievements->AchievementDatas())
            if (data->IsFirstStateComplete() && !data->WasPopupShown()) Initialize(data);
}

void AchievementPopup::Initialize(std::shared_ptr<AchievementData> data) {
    const Achievement& achievement = data->CachedAchievement();
    name->SetText(achievement.name);
    std::string words = achievement.GetDescriptionForState(data->CurrentState() - 1);
    if (!news.empty())
        words += "\nAlso: " +
            (news.size() == 1 ? news.front()->CachedAchievement().name : std::to_string(news.size()) + " more");
    description->SetText(words);
    GUIAchievementItem::WearBadge(*skeletonAnimation, achievement);
    skeletonAnimation->SetSkin(achievement.GetSkinForState(data->CurrentState()));
    news.push_back(std::move(data));
}

void AchievementPopup::Show(Callback callback) {
    FindNews();
    shineEffect->SetAlpha(0);
    closeButton->SetInteractable(false);
    TemporaryPopup::Show([this, callback](EngineUiControl& popup) {
        if (callback) callback(popup);
        Celebrate();
    });
}

void AchievementPopup::Celebrate() {
    for (const auto& data : news) data->SetWasPopupShown(true); // only now has anybody seen it
    if (auto taptic = TapticManager::Instance()) taptic->PlayTaptic(TapticEventType::AchievementShow);
    skeletonAnimation->Loop(idleAnimation);
    if (auto sounds = Modules::General::SoundManager::InstanceIfExist()) sounds->PlaySound(AudioKeys::UI::ACHIEVEMENT);
    if (auto stars = ContentStorage::Instance()->PrefabByType(EffectType::AchievementStars))
        ObjectCreator::CreateObject(stars, effectsRoot);
    StartRoutine(ShowShine());
}

Engine::Routine AchievementPopup::ShowShine() {
    co_await Engine::Seconds(shineStartDelay);
    for (float time = 0; time < fadeInTime; time += Engine::Time::Delta()) {
        shineEffect->SetAlpha(time / fadeInTime);
        co_await Engine::NextFrame();
    }
    shineEffect->SetAlpha(1);
    closeButton->SetInteractable(true);
}

void AchievementPopup::Hide(Callback callback, Pace pace) {
    StopAllRoutines();
    TemporaryPopup::Hide(std::move(callback), pace);
}

void AchievementPopup::Button_OnClick() {
    OnAchievementClick();
    Close(PopupAnswer::Accepted);
}

}
