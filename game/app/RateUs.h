#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Asks for a rating in the store, with a row of stars that pulse one after another.
class RateUs : public GuiPopup {
public:
    void Show(Callback callback = {}, bool isImmediately = false) override;
    void Hide(Callback callback = {}, bool isImmediately = false) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void RateUs_OnClick();
    void FadeStars(float alpha);

    Engine::Ref<Engine::Button> rateUs;
    Engine::Ref<Engine::CanvasGroup> starsCanvasGroup;
    float starsFadeTime = 0.3f;
    Engine::Curve starsFadeCurve;
    float startAnimationDuration = 0.3f; // of one star
    Engine::Curve starAnimationCurve;
    float delayBetweenStarsAnimation = 0.1f, starsTargetScale = 2;
    std::vector<Engine::Ref<Engine::Transform>> stars;

    DESCRIBE(RateUs, GuiPopup, rateUs, starsCanvasGroup, starsFadeTime, starsFadeCurve, startAnimationDuration,
        starAnimationCurve, delayBetweenStarsAnimation, starsTargetScale, stars)
};

// Whether an entry of the gallery is still offered.
class AvailabilityCheckerBase {
public:
    virtual ~AvailabilityCheckerBase() = default;
    virtual bool IsAvailable() const { return true; }

private:
    DESCRIBE(AvailabilityCheckerBase, ())
};

// Until this version of the game has been rated.
class AvailabilityCheckerRateUs : public AvailabilityCheckerBase {
public:
    bool IsAvailable() const override;

private:
    DESCRIBE(AvailabilityCheckerRateUs, AvailabilityCheckerBase)
};

}
