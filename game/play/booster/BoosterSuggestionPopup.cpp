#include "game/play/booster/BoosterSuggestionPopup.h"

#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

DESCRIBED(BoosterSuggestionPopup)

void BoosterSuggestionPopup::OnAwake() {
    activate->OnClick += [this] { Accept(); };
}

void BoosterSuggestionPopup::Accept() {
    BoostersTracker::TrackClick("popup");
    auto answer = std::exchange(callback, {});
    Close(PopupAnswer::Accepted);
    if (answer) answer(true);
}

void BoosterSuggestionPopup::Show(Callback whenShown) {
    GuiPopup::Show(std::move(whenShown));
    bool hasHint = CommonStats().HintsCount() > 0;
    price->SetText(hasHint ? "Ask Spark" : "Watch a video");
    videoIcon->SetActive(!hasHint);
}

void BoosterSuggestionPopup::Hide(Callback whenHidden, Pace pace) {
    Engine::Tween::Fade(boosterAnim, 0, fadeTime);
    if (particles) particles->Stop(true, true);
    GuiPopup::Hide(std::move(whenHidden), pace);
    if (auto answer = std::exchange(callback, {})) answer(false);
}

}
