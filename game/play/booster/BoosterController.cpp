#include "game/play/booster/BoosterController.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/debug/CustomGUI.h"
#include "framework/general/start/Services.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/booster/BoosterSuggestionPopup.h"
#include "game/play/level/Level.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreen.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

DESCRIBED(BoosterController)

static constexpr float WorthKeeping = 20; // seconds
static constexpr int MinimumLeftForSuggestion = 3;

void BoosterController::OnEnable() {
    Listen(Level::OnPolygonInsertedByUser, &BoosterController::HearInsertedByUser);
    Listen(Level::OnLayerCompleted, &BoosterController::HearLayerCompleted);
    Listen(GuiScreen::OnShow, &BoosterController::HearScreen);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &BoosterController::ShowDebugControls);
}

void BoosterController::Update() {
    Level& level = Level::Current();
    auto advertising = Modules::General::Services::AdvertisingManager();
    // The clock stands still while the player is elsewhere or looks at an advertisement.
    if (level.BoosterTime() <= 0 || (advertising && advertising->IsFullScreenAdShowing()) ||
        !GuiScreenManager::Instance()->IsActiveScreensContainsScreenWithType(GuiScreenType::VellorGameplay))
        return;
    float left = level.BoosterTime() - Engine::Time::Delta();
    left > 0 ? level.SetBoosterTime(left) : End();
}

void BoosterController::End() {
    if (Level::Current().BoosterTime() <= 0) return;
    Level::Current().SetBoosterTime(0);
    step = 0;
    OnBoosterEnded();
}

bool BoosterController::TrySpendBooster(const std::string& source) {
    if (!CommonStats().TryChangeHintsCount(source, -1)) {
        WatchVideo(source);
        return false;
    }
    Help();
    OnHintSpent();
    return true;
}

void BoosterController::Prolong(float seconds) {
    Help(seconds);
    BoostersTracker::TrackProlong(seconds);
}

// The more often it is asked for in a row, the more it does.
void BoosterController::Help(std::optional<float> seconds) {
    auto& common = CommonStats();
    common.SetTotalHintsUsed(common.TotalHintsUsed() + 1);
    placedWithoutHelp.reset();
    const auto& steps = settings->boosterHelpStateInfos;
    if (steps.empty()) return;
    step = std::clamp(step + 1, 0, static_cast<int>(steps.size()) - 1);
    float added = seconds.value_or(steps[step].additionalTime);
    if (added <= 0) return;
    Level& level = Level::Current();
    level.SetBoosterTime(level.BoosterTime() + added);
    level.SetBoosterRun(steps[step].additionalPolygonsCount);
    OnBoosterStarted();
    AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Booster);
}

void BoosterController::WatchVideo(const std::string& source) {
    CustomAdvertisingManager::ShowVideo(
        [=, this](bool isWatched) {
            if (!isWatched) return StopSuggesting();
            CommonStats().TryChangeHintsCount(source, 1);
            TrySpendBooster(source);
        },
        CustomAdPlacementType::Booster);
}

void BoosterController::HearInsertedByUser(int leftInLayer) {
    if (leftInLayer < MinimumLeftForSuggestion || !placedWithoutHelp ||
        ++*placedWithoutHelp <= settings->userActionsBeforeSuggestion)
        return;
    if (GuiPopupManager::Instance()->IsAnyPopupShowing()) return; // the next piece asks again
    placedWithoutHelp = 0;
    Suggest();
}

void BoosterController::HearLayerCompleted(int) {
    if (placedWithoutHelp) placedWithoutHelp = 0;
}

void BoosterController::Suggest() {
    BoostersTracker::TrackOffer("popup");
    auto popup = GuiPopupManager::Instance()->Show(GuiPopupType::BoosterSuggestion).As<BoosterSuggestionPopup>();
    if (popup)
        popup->SetCallback([this](bool isWanted) { isWanted ? void(TrySpendBooster("popup")) : StopSuggesting(); });
}

void BoosterController::StopSuggesting() {
    isRefused = true;
    placedWithoutHelp.reset();
}

void BoosterController::HearScreen(GuiScreenType type) {
    if (type != GuiScreenType::VellorGameplay || Level::Current().BoosterTime() > WorthKeeping) return;
    if (!isRefused) placedWithoutHelp = 0;
    End();
}

void BoosterController::ShowDebugControls() {
    float x = Engine::Application::ScreenSize().x - 150;
    auto& common = CommonStats();
    if (Engine::DebugGui::Button({x, 100, 150, 100}, "+ hint")) common.TryChangeHintsCount("cheats", 1);
    if (Engine::DebugGui::Button({x, 200, 150, 100}, "- hint")) common.TryChangeHintsCount("cheats", -1);
    if (Engine::DebugGui::Button({x, 300, 150, 100}, "Complete time")) End();
}

}
