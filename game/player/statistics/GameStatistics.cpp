#include "game/player/statistics/GameStatistics.h"

#include "engine/device/Reachability.h"
#include "game/common/GameNames.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

void GameStatistics::SetSessionsCount(int value) {
    sessionsCount = value;
    AnalyticsStats().SetUserProperty(UserProperties::SessionsCount, std::to_string(value));
    AnalyticsStats().SendGameEvent("session_start",
        {{"session_number", value}, {"minutes_in_game", CommonStats().MinutesInGame()}, {"start_game", "yes"},
            {"internet", Engine::Reachability::Current() != Engine::NetworkKind::None ? "yes" : "no"}});
    if (AnalyticsKeys::UA::Contains(AnalyticsKeys::UA::SessionsCountEventNumbers, value))
        AnalyticsStats().SendSimpleEvent("sessions_count_" + std::to_string(value), AnalyticsType::AppsFlyer);
}

void GameStatistics::SetMatchesCount(int value) {
    matchesCount = value;
    CommonStats().IsFirstMatchAfterLaunch = false;
    OnMatchesCountChanged(value);
    if (AnalyticsKeys::UA::Contains(AnalyticsKeys::UA::MatchesCountEventNumbers, value))
        AnalyticsStats().SendSimpleEvent("matches_count_" + std::to_string(value), AnalyticsType::AppsFlyer);
    AnalyticsStats().SetUserProperty(UserProperties::MatchesCount, std::to_string(value));
}

void GameStatistics::SetCompletedArtworks(int value) {
    completedArtworks = value;
    AnalyticsStats().SetUserProperty(UserProperties::TotalPictures, std::to_string(value));
}

}
