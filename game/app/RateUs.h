#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Asks for a rating in the store, with a row of stars that pulse one after another.
class RateUs : public GuiPopup {
public:
    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;

protected:
    void OnEnable() override;

private:
    void RateUs_OnClick();
    void FadeStars(float alpha);

    Engine::Ref<Engine::Button> rateUs;
    Engine::Ref<Engine::CanvasGroup> starsCanvasGroup;
    float starsFadeTime = 0.3f;
    Engine::Curve starsFadeCurve;
    float startAnimationDuration = 0.3f; // seconds that one star takes
    Engine::Curve starAnimationCurve;
    float delayBetweenStarsAnimation = 0.1f, starsTargetScale = 2;
    std::vector<Engine::Ref<Engine::Transform>> stars;

    DESCRIBE(RateUs, GuiPopup, rateUs, starsCanvasGroup, starsFadeTime, starsFadeCurve, startAnimationDuration,
        starAnimationCurve, delayBetweenStarsAnimation, starsTargetScale, stars)
};

}
