#include "game/gallery/achievements/AchievementPopup.h"

#include <algorithm>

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
    if (std::find(news.begin(), news.end(), data) != news.end()) return;
    news.push_back(std::move(data));
    const AchievementData& first = *news.front();
    const Achievement& achievement = first.CachedAchievement();
    name->SetText(achievement.name);
    std::string words = achievement.GetDescriptionForState(first.CurrentState() - 1);
    if (std::size_t others = news.size() - 1; others > 0)
        words += "\nAlso: " +
            (others == 1 ? news.back()->CachedAchievement().name : std::to_string(others) + " more achievements");
    description->SetText(words);
    GUIAchievementItem::WearBadge(*skeletonAnimation, achievement);
    skeletonAnimation->SetSkin(achievement.GetSkinForState(first.CurrentState()));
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
    Engine::Tween::Fade(shineEffect, 1, fadeInTime)
        .SetDelay(shineStartDelay)
        .SetEase(Engine::Ease::Linear)
        .OnComplete([button = closeButton] { button->SetInteractable(true); });
}

void AchievementPopup::Hide(Callback callback, Pace pace) {
    Engine::Tween::KillTarget(shineEffect.Get());
    TemporaryPopup::Hide(std::move(callback), pace);
}

void AchievementPopup::Button_OnClick() {
    OnAchievementClick();
    Close(PopupAnswer::Accepted);
}

}
