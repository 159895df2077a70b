#include "game/app/RateUs.h"

#include "game/player/statistics/StatsManager.h"

namespace Game {

using Engine::Tween;

DESCRIBED(RateUs)

static constexpr const char* SequenceId = "starsSequence";

void RateUs::OnEnable() {
    GuiPopup::OnEnable();
    Listen(rateUs->OnClick, &RateUs::RateUs_OnClick);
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
    GameStats().Rate();
    Close(PopupAnswer::Accepted);
}

}
