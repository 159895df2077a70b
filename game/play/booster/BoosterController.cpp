#include "game/play/booster/BoosterController.h"

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/debug/CustomGUI.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/booster/BoosterSuggestionPopup.h"
#include "game/play/booster/OfferController.h"
#include "game/play/level/Level.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreen.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

DESCRIBED(BoosterController)

static constexpr float ActiveTimeLimit = 20;
static constexpr int MinimumLeftForSuggestion = 3;

bool BoosterController::IsBoosterActive() { return RemainBoosterTime() > ActiveTimeLimit; }
float BoosterController::RemainBoosterTime() { return Level::Current().BoosterTime(); }

void BoosterController::OnEnable() {
    Listen(Level::OnPolygonInsertedByUser, &BoosterController::HearInsertedByUser);
    Listen(Level::OnLayerCompleted, &BoosterController::HearLayerCompleted);
    Listen(GuiScreen::OnShow, &BoosterController::HearScreen);
    Listen(CustomAdvertisingManager::OnAdvertismentShowStarted, &BoosterController::PauseBooster);
    Listen(CustomAdvertisingManager::OnAdvertismentShowEnded, &BoosterController::Resume);
    Listen(OfferController::OnVideoShowStart, &BoosterController::PauseBooster);
    Listen(OfferController::OnVideoShowEnd, &BoosterController::HearVideoEnd);
    Listen(OfferController::OnTimeOfferWatched, &BoosterController::HearOffer);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &BoosterController::ShowDebugControls);
}

void BoosterController::Update() {
    // The clock stands still while the player is elsewhere.
    if (currentState != CurrentState::Booster ||
        !GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(GuiScreenType::VellorGameplay))
        return;
    float left = RemainBoosterTime() - Engine::Time::Delta();
    Level::Current().SetBoosterTime(left);
    OnBoosterUpdated(left);
    if (left >= 0) return;
    currentState = CurrentState::Default;
    settings->SetCurrentStateIndex(0);
    OnBoosterEnded();
}

void BoosterController::ActivateBooster(float additionalTime) {
    currentState = CurrentState::Booster;
    if (additionalTime > 0) {
        AddBoosterTime(additionalTime);
        AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Booster);
    }
    canShowSuggestionPopup = false;
}

void BoosterController::AddBoosterTime(float seconds) {
    Level::Current().SetBoosterTime(RemainBoosterTime() + seconds);
    Level::Current().SetBoosterRun(settings->CurrentStateInfo().additionalPolygonsCount);
    OnBoosterStarted(RemainBoosterTime());
}

bool BoosterController::TrySpendBooster(const std::string& source) {
    auto& common = CommonStats();
    if (!common.TryChangeHintsCount(source, -1)) {
        WatchVideo(source);
        return false;
    }
    common.SetTotalHintsUsed(common.TotalHintsUsed() + 1);
    settings->SetCurrentStateIndex(settings->CurrentStateIndex() + 1);
    ActivateBooster(settings->CurrentStateInfo().additionalTime);
    OnHintSpent();
    return true;
}

void BoosterController::WatchVideo(const std::string& source) {
    PauseBooster();
    CustomAdvertisingManager::ShowVideo(
        [=, this](bool isWatched) {
            Resume();
            if (!isWatched) return StopSuggesting();
            CommonStats().TryChangeHintsCount(source, 1);
            TrySpendBooster(source);
        },
        CustomAdPlacementType::Booster);
}

void BoosterController::PauseBooster() {
    if (currentState == CurrentState::Booster) currentState = CurrentState::Advertisment;
}

void BoosterController::Resume() {
    if (currentState != CurrentState::Default) ActivateBooster(0);
}

void BoosterController::HearOffer(float seconds) {
    settings->SetCurrentStateIndex(settings->CurrentStateIndex() + 1);
    ActivateBooster(seconds);
    BoostersTracker::TrackProlong(seconds);
}

void BoosterController::HearInsertedByUser(int leftInLayer) {
    if (leftInLayer < MinimumLeftForSuggestion || !canShowSuggestionPopup ||
        ++userActionsForSuggestionCounter <= settings->userActionsBeforeSuggestion)
        return;
    if (GuiPopupManager::Instance()->IsAnyPopupShowing()) return; // the next piece asks again
    userActionsForSuggestionCounter = 0;
    Suggest();
}

void BoosterController::Suggest() {
    OnBoosterSuggestion(true);
    auto popup = GuiPopupManager::Instance()->Show(GuiPopupType::BoosterSuggestion).As<BoosterSuggestionPopup>();
    if (!popup) return OnBoosterSuggestion(false);
    popup->SetCallback([this](bool isWanted) {
        OnBoosterSuggestion(false);
        if (isWanted)
            TrySpendBooster("popup");
        else
            StopSuggesting();
    });
}

void BoosterController::HearScreen(GuiScreenType type) {
    if (type != GuiScreenType::VellorGameplay || IsBoosterActive()) return;
    userActionsForSuggestionCounter = 0;
    canShowSuggestionPopup = canSuggestBoosterInThisSession;
    if (RemainBoosterTime() <= 0) return;
    // What little is left of an earlier booster ends with the next frame.
    currentState = CurrentState::Booster;
    Level::Current().SetBoosterTime(0);
}

void BoosterController::ShowDebugControls() {
    float x = Engine::Application::ScreenSize().x - 150;
    auto& common = CommonStats();
    if (Engine::DebugGui::Button({x, 100, 150, 100}, "+ hint")) common.TryChangeHintsCount("cheats", 1);
    if (Engine::DebugGui::Button({x, 200, 150, 100}, "- hint")) common.TryChangeHintsCount("cheats", -1);
    if (Engine::DebugGui::Button({x, 300, 150, 100}, "Complete time")) Level::Current().SetBoosterTime(0);
}

}
