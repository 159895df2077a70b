#include "game/player/RateUs.h"

#include "engine/device/Application.h"
#include "game/common/GameNames.h"
#include "game/player/statistics/GameStatistics.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

using Engine::Tween;

DESCRIBED(RateUs)

static constexpr const char* SequenceId = "starsSequence";
static constexpr int PicturesBetweenRatings = 3;

bool RateUs::CanRate() { return !ApplicationURLs::AndroidAppURL().empty(); }

void RateUs::Rate() {
    if (CanRate() && Engine::Application::OpenAddress(ApplicationURLs::AndroidAppURL()))
        GameStats().WasGameRated = true;
}

// After the first finished picture, later after every third, once a day at most, and never again once the game was
// rated.
void RateUs::ShowWhenDue() {
    auto& stats = GameStats();
    int needed = stats.WasFirstRateUsShown ? PicturesBetweenRatings : 1;
    if (!CanRate() || stats.WasGameRated || stats.ArtworksSinceRateUsShown < needed ||
        Engine::DateTime::FromUnixSeconds(stats.LastRateUsDate).Age() < Engine::TimeSpan::FromDays(1))
        return;
    stats.ArtworksSinceRateUsShown = 0;
    stats.LastRateUsDate = Engine::DateTime::UtcNow().ToUnixSeconds();
    stats.WasFirstRateUsShown = true;
    GuiPopupManager::Instance()->Show(GuiPopupType::RateUs);
}

void RateUs::OnEnable() {
    GuiPopup::OnEnable();
    for (const auto& button : {rateUs, starsButton}) Listen(button->OnClick, &RateUs::RateUs_OnClick);
}

void RateUs::FadeStars(float alpha) { Tween::Fade(starsCanvasGroup, alpha, starsFadeTime).SetEase(starsFadeCurve); }

void RateUs::Show(Callback callback) {
    GuiPopup::Show(std::move(callback));
    starsCanvasGroup->SetAlpha(0);
    FadeStars(1);
    Engine::Sequence sequence;
    for (const auto& star : stars) {
        star->SetLocalScale(1);
        sequence.Append(Tween::Progress(
            [this, star](float progress) { star->SetLocalScale(1 + (starsTargetScale - 1) * progress); },
            startAnimationDuration)
                            .SetEase(starAnimationCurve));
        sequence.AppendInterval(delayBetweenStarsAnimation);
    }
    sequence.SetLoops(-1).SetId(SequenceId).SetTarget(this);
}

void RateUs::Hide(Callback callback, Pace pace) {
    Tween::KillId(SequenceId);
    FadeStars(0);
    GuiPopup::Hide(std::move(callback), pace);
}

void RateUs::RateUs_OnClick() {
    Rate();
    Close(PopupAnswer::Accepted);
}

}
