#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "game/board/PolygonData.h"
#include "ui/controls/Buttons.h"

namespace Game {

// A button that promises something for watching a video. It goes when its ring has run empty.
class OfferButton : public ScaleButton {
public:
    void FillImage() { fillingImage->SetFillAmount(targetFillAmount); }
    void StartReduceImageAnimation(float duration, Engine::Action onEmpty);
    void StopReducing();
    void SetShining(bool value);

protected:
    void OnAwake() override;

private:
    Engine::Ref<Engine::Image> fillingImage;
    float targetFillAmount = 1;
    Engine::Ref<Engine::SceneObject> shineEffect;
    DESCRIBE(OfferButton, ScaleButton, fillingImage, targetFillAmount, shineEffect)
};

// Offers during play: two hints for a player who hesitates, or a longer booster when it is about to end. Times are
// seconds.
class OfferController : public Engine::Component {
protected:
    void OnEnable() override;
    void Update() override;

private:
    void HearPlaced(const PolygonData&);
    void HearButtons() { canProlong = true; }
    void HearScreenHidden();
    void PressCount();
    void PressTime();

    // For so many seconds, if nothing takes it away before; false when it can't be shown now.
    bool Show(Engine::Ref<OfferButton> button, const char* name, float seconds);
    void Hide(float duration);
    void TakeUp(const char* name, std::function<void()> reward);

    Engine::Ref<OfferButton> countOfferButton, timeOfferButton;
    float offerOnScreenTime = 10, maxOfferShowDelayMinutes = 5, offerShowDelayAfterMatchStart = 10,
          minTimeBetweenOffers = 10, polygonPlacementDelayForOffer = 5, timeLeftToShowOffer = 10,
          offerAdditionalTime = 30, afterBoosterUseDelay = 3;

    static constexpr float Never = std::numeric_limits<float>::infinity();
    Engine::Ref<OfferButton> shown; // until it goes
    float sinceOffer = 0;           // of hints
    float quietTime = 0;            // until hints may be offered
    float untilHesitation = Never;  // first the player has to place a piece
    bool isDue = false;             // hints are offered as soon as they may
    bool wasOffered = false;        // hints, in this level
    bool canProlong = false;        // since the buttons are there, unless the player has refused

    DESCRIBE(OfferController, Engine::Component, countOfferButton, timeOfferButton, offerOnScreenTime,
        maxOfferShowDelayMinutes, offerShowDelayAfterMatchStart, minTimeBetweenOffers, polygonPlacementDelayForOffer,
        timeLeftToShowOffer, offerAdditionalTime, afterBoosterUseDelay)
};

}
