#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Asks for a rating in the shop, with a row of stars that pulse one after another.
class RateUs : public GuiPopup {
public:
    // The game can be rated once its publisher has named its page in a shop.
    static bool CanRate();
    // Opens that page, after which the game counts as rated.
    static void Rate();
    // Asks the player when it is time for it.
    static void ShowWhenDue();

    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;

protected:
    void OnEnable() override;

private:
    void RateUs_OnClick();
    void FadeStars(float alpha);

    Engine::Ref<Engine::Button> rateUs, starsButton; // both are the answer
    Engine::Ref<Engine::CanvasGroup> starsCanvasGroup;
    float starsFadeTime = 0.3f;
    Engine::Curve starsFadeCurve;
    float startAnimationDuration = 0.3f; // seconds that one star takes
    Engine::Curve starAnimationCurve;
    float delayBetweenStarsAnimation = 0.1f, starsTargetScale = 2;
    std::vector<Engine::Ref<Engine::Transform>> stars;

    DESCRIBE(RateUs, GuiPopup, rateUs, starsButton, starsCanvasGroup, starsFadeTime, starsFadeCurve,
        startAnimationDuration, starAnimationCurve, delayBetweenStarsAnimation, starsTargetScale, stars)
};

}
