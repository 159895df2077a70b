#pragma once

#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/player/statistics/AnalyticsStatistics.h"
#include "game/player/statistics/CommonStatistics.h"
#include "game/player/statistics/GameStatistics.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// The game's counters, switches and first-run flags, and the senders of its events.
class StatsManager : public Modules::General::SingletonBehaviour<StatsManager> {
public:
    AnalyticsStatistics& AnalyticsStats() { return analyticsStats; }
    CommonStatistics& CommonStats() { return commonStats; }
    GameStatistics& GameStats() { return gameStats; }

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnStart() override { commonStats.CustomStart(); }
    void Update() override { commonStats.CustomUpdate(); }

private:
    void OnApplicationVersionChanged();
    void CountMinutes(bool isFocused) { commonStats.CheckMinutesInGame(!isFocused); }
    void TrackPopup(GuiPopupType type) { analyticsStats.Track("popup_show", {{"popup_name", type}}); }
    void TrackPopupClosed(GuiPopupType type, PopupAnswer answer);
    void TrackAdvertisement(const std::string& eventName, const std::string& placement);

    AnalyticsStatistics analyticsStats;
    CommonStatistics commonStats;
    GameStatistics gameStats;

    DESCRIBE(StatsManager, SingletonBehaviour<StatsManager>)
};

}
