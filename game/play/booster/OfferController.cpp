#include "game/play/booster/OfferController.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/core/Time.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/booster/BoosterController.h"
#include "game/play/level/Level.h"
#include "game/play/level/LevelEvents.h"
#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

DESCRIBED(OfferButton)
DESCRIBED(OfferController)

static constexpr float SlideDuration = 0.6f, HiddenX = -400;
static constexpr int OfferedHints = 2;

// He adds pieces to each one that the player places, so the last one leaves him nothing to do.
static bool CanSparkHelp() { return Level::Current().OpenPieces().size() > 1; }

void OfferButton::OnAwake() {
    ScaleButton::OnAwake();
    FillImage();
    SetShining(false);
}

void OfferButton::StartReduceImageAnimation(float duration, Engine::Action onEmpty) {
    StopReducing();
    auto image = fillingImage;
    Engine::Tween::To<float>(
        [image] { return image->FillAmount(); }, [image](float value) { image->SetFillAmount(value); }, 0, duration)
        .SetEase(Engine::Ease::Linear)
        .SetTarget(image)
        .OnComplete(std::move(onEmpty));
}

void OfferButton::StopReducing() { Engine::Tween::KillTarget(fillingImage.Get()); }

void OfferButton::SetShining(bool value) {
    if (!shineEffect) return;
    for (auto& system : shineEffect->GetComponentsBelow<Engine::ParticleSystem>(true))
        value ? system->Play(false) : system->Stop(false);
}

void OfferController::OnEnable() {
    Listen(Level::OnPolygonPlaced, &OfferController::HearPlaced);
    Listen(BoosterController::OnBoosterStarted, &OfferController::HearBoosterStarted);
    Listen(BoosterController::OnBoosterUpdated, &OfferController::HearBoosterUpdated);
    Listen(BoosterController::OnBoosterEnded, &OfferController::HearBoosterEnded);
    Listen(BoosterController::OnBoosterSuggestion, &OfferController::HearSuggestion);
    Listen(BoosterController::OnBoosterControllerReinitialized, &OfferController::HearBoosterReinitialized);
    Listen(GameplayEvents::OnButtonsShowStart, &OfferController::HearButtons);
    Listen(GameplayEvents::OnScreenHide, &OfferController::HearScreenHidden);
    Listen(TutorialEvents::OnBoosterTutorEnded, &OfferController::HearTutorialEnd);
    Listen(countOfferButton->OnClick, &OfferController::PressCount);
    Listen(timeOfferButton->OnClick, &OfferController::PressTime);
}

void OfferController::OnStart() {
    HideOffer(OfferType::CountOffer, 0);
    HideOffer(OfferType::TimeOffer, 0);
}

void OfferController::Update() {
    if (GameStats().IsTutorialActive()) return;
    float elapsed = Engine::Time::Delta();
    quietTime -= elapsed;
    // A clock that began anew before an offer may come would never bring one.
    float period = std::max({maxOfferShowDelayMinutes * 60, minTimeBetweenOffers, offerShowDelayAfterMatchStart});
    if ((sinceLastOffer += elapsed) > period) {
        OfferHints();
        sinceLastOffer = 0;
    }
    if (sincePlacement && (*sincePlacement += elapsed) > polygonPlacementDelayForOffer) {
        sincePlacement.reset();
        OfferHints();
    }
    currentGameTime += elapsed;
    if (currentGameTime >= offerShowDelayAfterMatchStart && gameState == GameOfferShowStates::None)
        gameState = GameOfferShowStates::AfterFirstDelay;
    if (shouldShowCountOffer) TryShowOfferButton();
}

void OfferController::ShowOffer(OfferType type, float seconds) {
    if (GameStats().IsTutorialActive() || !CanSparkHelp()) return;
    activeOfferType = type;
    BoostersTracker::TrackOffer(type == OfferType::CountOffer ? "offer_count" : "offer_time");
    OfferButton& button = ButtonOf(type);
    button.Owner().SetActive(true);
    button.FillImage();
    button.SetShining(true);
    Engine::Tween::KillTarget(&button); // only its slides; it also shrinks and grows under the finger
    Engine::Tween::Move(&button.GetTransform(), {0, 0, 0}, SlideDuration)
        .SetTarget(&button)
        .SetEase(Engine::Ease::InOutExpo)
        .OnComplete([=, this, &button] {
            button.StartReduceImageAnimation(seconds, [=, this] { HideOffer(type, SlideDuration); });
            button.SetInteractable(true);
        });
}

void OfferController::HideOffer(OfferType type, float duration) {
    OfferButton& button = ButtonOf(type);
    button.SetInteractable(false);
    button.StopReducing();
    if (type == OfferType::CountOffer) sinceLastOffer = 0;
    Engine::Tween::KillTarget(&button);
    auto& place = button.GetTransform();
    Engine::Vector3 end(HiddenX, place.LocalPosition().y, 0);
    auto finish = [this, &button] {
        activeOfferType = OfferType::None;
        button.SetShining(false);
        button.Owner().SetActive(false);
    };
    if (duration > 0) {
        Engine::Tween::Move(&place, end, duration).SetTarget(&button).SetEase(Engine::Ease::InCubic).OnComplete(finish);
    } else {
        place.SetLocalPosition(end);
        finish();
    }
}

bool OfferController::TryShowOfferButton() {
    float minimum = wasCountOfferShownFirstTime ? minTimeBetweenOffers : offerShowDelayAfterMatchStart;
    if (!wasPolygonPlaced || wasHelpTaught || gameState != GameOfferShowStates::AfterFirstDelay ||
        sinceLastOffer <= minimum || quietTime > 0 || activeOfferType != OfferType::None)
        return false;
    wasCountOfferShownFirstTime = true;
    shouldShowCountOffer = false;
    sinceLastOffer = 0;
    ShowOffer(OfferType::CountOffer, offerOnScreenTime);
    return true;
}

void OfferController::HearPlaced(const PolygonData&) {
    if (!CanSparkHelp()) {
        if (activeOfferType != OfferType::None) HideOffer(activeOfferType, SlideDuration);
        return;
    }
    wasPolygonPlaced = true;
    sincePlacement = 0; // the offer comes when the player has hesitated for a while
}

void OfferController::PressCount() {
    BoostersTracker::TrackClick("offer_count");
    HideOffer(OfferType::CountOffer, SlideDuration);
    TryShowVideo([] { CommonStats().TryChangeHintsCount("offer_count", OfferedHints); });
}

void OfferController::HearBoosterUpdated(float seconds) {
    if (activeOfferType != OfferType::None || seconds >= timeLeftToShowOffer || !wasGameplayButtonsShowStarted ||
        seconds - SlideDuration <= 0 || wasTimeOfferSkiped)
        return;
    ShowOffer(OfferType::TimeOffer, seconds);
}

void OfferController::PressTime() {
    BoostersTracker::TrackClick("offer_time");
    HideOffer(OfferType::TimeOffer, SlideDuration);
    wasTimeOfferSkiped = true;
    TryShowVideo([this, self = Engine::Ref(this)] {
        if (!self) return;
        wasTimeOfferSkiped = false;
        OnTimeOfferWatched(offerAdditionalTime);
        auto& common = CommonStats();
        common.SetTotalHintsUsed(common.TotalHintsUsed() + 1);
    });
}

void OfferController::TryShowVideo(std::function<void()> reward) {
    OnVideoShowStart();
    CustomAdvertisingManager::ShowVideo(
        [reward](bool isWatched) {
            if (isWatched) reward();
            OnVideoShowEnd(isWatched);
        },
        CustomAdPlacementType::Offer);
}

void OfferController::SetState(GameOfferShowStates state) {
    if (std::exchange(gameState, state) == state) return;
    bool isHelped = state == GameOfferShowStates::BoosterActive || state == GameOfferShowStates::BoosterSuggested;
    OfferType unfit = isHelped ? OfferType::CountOffer : OfferType::TimeOffer;
    if (activeOfferType == unfit) HideOffer(unfit, SlideDuration);
}

void OfferController::BeQuiet() {
    SetState(GameOfferShowStates::AfterFirstDelay);
    quietTime = afterBoosterUseDelay;
}

void OfferController::HearSuggestion(bool isShown) {
    if (isShown) {
        SetState(GameOfferShowStates::BoosterSuggested);
        BoostersTracker::TrackOffer("popup");
    } else if (!BoosterController::IsBoosterActive())
        BeQuiet();
}

void OfferController::HearBoosterReinitialized() {
    if (BoosterController::IsBoosterActive()) SetState(GameOfferShowStates::BoosterActive);
}

void OfferController::HearScreenHidden() {
    if (activeOfferType != OfferType::None) HideOffer(activeOfferType, 0.2f);
    SetEnabled(false); // nothing is offered while the screen fades
}

}
