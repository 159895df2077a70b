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
#include "ui/screens/GuiPopupManager.h"

namespace Game {

DESCRIBED(OfferButton)
DESCRIBED(OfferController)

static constexpr float SlideDuration = 0.6f, HiddenX = -400;
static constexpr int OfferedHints = 2;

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
    Listen(GameplayEvents::OnButtonsShowStart, &OfferController::HearButtons);
    Listen(GameplayEvents::OnScreenHide, &OfferController::HearScreenHidden);
    Listen(countOfferButton->OnClick, &OfferController::PressCount);
    Listen(timeOfferButton->OnClick, &OfferController::PressTime);
}

static bool IsBoosterSuggested() {
    auto popup = GuiPopupManager::Instance()->ActivePopup();
    return popup && popup->PopupType() == GuiPopupType::BoosterSuggestion;
}

void OfferController::Update() {
    // Whoever learns about hints in this level is offered none.
    if (GameStats().IsTutorialActive()) return void(quietTime = Never);
    float elapsed = Engine::Time::Delta(), boosterTime = Level::Current().BoosterTime();
    bool isHelped = boosterTime > 0 || IsBoosterSuggested();
    // One offer is for who has no help, the other for who has it.
    if (shown == (isHelped ? countOfferButton : timeOfferButton)) Hide(SlideDuration);
    if (canProlong && boosterTime > SlideDuration && boosterTime < timeLeftToShowOffer)
        Show(timeOfferButton, "offer_time", boosterTime);

    quietTime = isHelped ? std::max(quietTime, afterBoosterUseDelay) : quietTime - elapsed;
    sinceOffer = shown == countOfferButton ? 0 : sinceOffer + elapsed;
    bool hesitates = untilHesitation >= 0 && (untilHesitation -= elapsed) < 0;
    // A clock that began anew before an offer may come would never bring one.
    bool isOver =
        sinceOffer > std::max({maxOfferShowDelayMinutes * 60, minTimeBetweenOffers, offerShowDelayAfterMatchStart});
    isDue |= hesitates || isOver;
    if (isDue && !isHelped && quietTime <= 0 && untilHesitation != Never &&
        sinceOffer > (wasOffered ? minTimeBetweenOffers : offerShowDelayAfterMatchStart) &&
        Show(countOfferButton, "offer_count", offerOnScreenTime)) {
        isDue = false;
        wasOffered = true;
    }
    if (isOver) sinceOffer = 0;
}

// It adds pieces to each one that the player places, so the last one leaves it nothing to do.
static bool CanBoosterHelp() { return Level::Current().OpenPieces().size() > 1; }

bool OfferController::Show(Engine::Ref<OfferButton> button, const char* name, float seconds) {
    // Both have the same place, and one may still be leaving it.
    if (countOfferButton->Owner().IsActive() || timeOfferButton->Owner().IsActive() || !CanBoosterHelp()) return false;
    shown = button;
    BoostersTracker::TrackOffer(name);
    button->Owner().SetActive(true);
    button->FillImage();
    button->SetShining(true);
    Engine::Tween::KillTarget(button.Get()); // only its slides; it also shrinks and grows under the finger
    Engine::Tween::Move(&button->GetTransform(), {0, 0, 0}, SlideDuration)
        .SetTarget(button)
        .SetEase(Engine::Ease::InOutExpo)
        .OnComplete([=, this] {
            button->StartReduceImageAnimation(seconds, [this] { Hide(SlideDuration); });
            button->SetInteractable(true);
        });
    return true;
}

void OfferController::Hide(float duration) {
    auto button = std::exchange(shown, {});
    if (!button) return;
    button->SetInteractable(false);
    button->StopReducing();
    Engine::Tween::KillTarget(button.Get());
    auto& place = button->GetTransform();
    Engine::Tween::Move(&place, {HiddenX, place.LocalPosition().y, 0}, duration)
        .SetTarget(button)
        .SetEase(Engine::Ease::InCubic)
        .OnComplete([button] {
            button->SetShining(false);
            button->Owner().SetActive(false);
        });
}

void OfferController::HearPlaced(const PolygonData&) {
    untilHesitation = polygonPlacementDelayForOffer;
    if (!CanBoosterHelp()) Hide(SlideDuration);
}

void OfferController::PressCount() {
    TakeUp("offer_count", [] { CommonStats().TryChangeHintsCount("offer_count", OfferedHints); });
}

void OfferController::PressTime() {
    canProlong = false;
    TakeUp("offer_time", [self = Engine::Ref(this), seconds = offerAdditionalTime] {
        BoosterController::Instance()->Prolong(seconds);
        if (self) self->canProlong = true;
    });
}

void OfferController::TakeUp(const char* name, std::function<void()> reward) {
    BoostersTracker::TrackClick(name);
    Hide(SlideDuration);
    CustomAdvertisingManager::ShowVideo(
        [=](bool isWatched) {
            if (isWatched) reward();
        },
        CustomAdPlacementType::Offer);
}

void OfferController::HearScreenHidden() {
    Hide(0.2f);
    SetEnabled(false); // nothing is offered while the screen fades
}

}
