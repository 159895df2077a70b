#include "game/player/statistics/StatsManager.h"

#include "engine/device/Application.h"
#include "game/common/CustomAdvertisingManager.h"
#include "ui/screens/ApplicationEvents.h"

namespace Game {

DESCRIBED(StatsManager)

CommonStatistics& CommonStats() { return StatsManager::Instance()->CommonStats(); }
GameStatistics& GameStats() { return StatsManager::Instance()->GameStats(); }
AnalyticsStatistics& AnalyticsStats() { return StatsManager::Instance()->AnalyticsStats(); }

void StatsManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    commonStats.CustomAwake();
}

void StatsManager::OnEnable() {
    Listen(ApplicationEvents::OnApplicationVersionChanged, &StatsManager::OnApplicationVersionChanged);
    Listen(ApplicationEvents::OnApplicationFocused, &StatsManager::CountMinutes);
    Listen(GuiPopup::OnShown, &StatsManager::TrackPopup);
    Listen(GuiPopup::OnAnswered, &StatsManager::TrackPopupClosed);
    Listen(CustomAdvertisingManager::OnTracked, &StatsManager::TrackAdvertisement);
    Listen(
        ApplicationEvents::OnApplicationSuspend, Engine::Bind(&commonStats, &CommonStatistics::OnApplicationSuspend));
    commonStats.CustomOnEnable();
}

void StatsManager::OnApplicationVersionChanged() {
    gameStats.WasGameRated = false;
    commonStats.LastApplicationVersion = Engine::Application::Version;
}

void StatsManager::TrackPopupClosed(GuiPopupType type, PopupAnswer answer) {
    analyticsStats.Track(
        "popup_click", {{"popup_name", type}, {"popup_close", answer == PopupAnswer::Refused ? "yes" : "no"}});
}

void StatsManager::TrackAdvertisement(const std::string& eventName, const std::string& placement) {
    // The engine's analytics count requests by their bare name too.
    if (eventName.ends_with("_request")) analyticsStats.SendSimpleEvent(eventName, AnalyticsType::Engine);
    analyticsStats.SendGameEvent(eventName, {{"placement", placement}, {"session_number", gameStats.SessionsCount()}});
}

}
