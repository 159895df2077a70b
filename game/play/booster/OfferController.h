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
public:
    static inline Engine::EventOf<OfferController, float /*secondsWon*/> OnTimeOfferWatched;
    static inline Engine::EventOf<OfferController> OnVideoShowStart;
    static inline Engine::EventOf<OfferController, bool> OnVideoShowEnd;

protected:
    void OnEnable() override;
    void OnStart() override;
    void Update() override;

private:
    enum class GameOfferShowStates { None = 0, AfterFirstDelay = 1, BoosterActive = 2, BoosterSuggested = 3 };
    enum class OfferType { None = 0, TimeOffer = 1, CountOffer = 2 };

    void HearPlaced(const PolygonData&);
    void HearBoosterUpdated(float seconds);
    void HearBoosterStarted(float) { SetState(GameOfferShowStates::BoosterActive); }
    void HearBoosterEnded() { BeQuiet(); }
    void HearBoosterReinitialized();
    void HearSuggestion(bool isShown);
    void HearButtons() { wasGameplayButtonsShowStarted = true; }
    void HearScreenHidden();
    void HearTutorialEnd() { wasHelpTaught = true; }
    void PressCount();
    void PressTime();

    void SetState(GameOfferShowStates state);
    // No offers for a while, after the booster has ended or its suggestion was refused.
    void BeQuiet();
    // The count offer is due, and comes as soon as it may.
    void OfferHints() { shouldShowCountOffer = !TryShowOfferButton(); }
    bool TryShowOfferButton();
    // For so many seconds, if nothing takes it away before.
    void ShowOffer(OfferType type, float seconds);
    void HideOffer(OfferType type, float duration);
    void TryShowVideo(std::function<void()> reward);
    OfferButton& ButtonOf(OfferType type) const {
        return type == OfferType::CountOffer ? *countOfferButton : *timeOfferButton;
    }

    Engine::Ref<OfferButton> countOfferButton, timeOfferButton;
    float offerOnScreenTime = 10, maxOfferShowDelayMinutes = 5, offerShowDelayAfterMatchStart = 10,
          minTimeBetweenOffers = 10, polygonPlacementDelayForOffer = 5, timeLeftToShowOffer = 10,
          offerAdditionalTime = 30, afterBoosterUseDelay = 3;

    float currentGameTime = 0;
    float sinceLastOffer = 0, quietTime = 0; // how long there has been none, and how long there shall be none
    std::optional<float> sincePlacement;     // of the last piece, until the player's hesitation has been answered
    bool wasPolygonPlaced = false, wasHelpTaught = false; // since the level has begun
    bool shouldShowCountOffer = false, wasGameplayButtonsShowStarted = false, wasTimeOfferSkiped = false,
         wasCountOfferShownFirstTime = false;
    GameOfferShowStates gameState = GameOfferShowStates::None;
    OfferType activeOfferType = OfferType::None;

    DESCRIBE(OfferController, Engine::Component, countOfferButton, timeOfferButton, offerOnScreenTime,
        maxOfferShowDelayMinutes, offerShowDelayAfterMatchStart, minTimeBetweenOffers, polygonPlacementDelayForOffer,
        timeLeftToShowOffer, offerAdditionalTime, afterBoosterUseDelay)
};

}
