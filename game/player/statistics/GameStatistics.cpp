#include "game/player/statistics/GameStatistics.h"

#include "engine/core/DateTime.h"
#include "engine/device/Application.h"
#include "engine/device/Reachability.h"
#include "game/common/GameNames.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

static constexpr int PicturesBetweenRatings = 3;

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

bool GameStatistics::CanBeRated() { return !ApplicationURLs::AndroidAppURL().empty(); }

void GameStatistics::Rate() {
    if (CanBeRated() && Engine::Application::OpenAddress(ApplicationURLs::AndroidAppURL())) WasGameRated = true;
}

// After the first finished picture, later after every third, once a day at most, and never again once the game was
// rated.
bool GameStatistics::TryAskForRating() {
    int needed = WasFirstRateUsShown ? PicturesBetweenRatings : 1;
    if (!CanBeRated() || WasGameRated || ArtworksSinceRateUsShown < needed ||
        Engine::DateTime::FromUnixSeconds(LastRateUsDate).Age() < Engine::TimeSpan::FromDays(1))
        return false;
    ArtworksSinceRateUsShown = 0;
    LastRateUsDate = Engine::DateTime::UtcNow().ToUnixSeconds();
    WasFirstRateUsShown = true;
    return true;
}

void GameStatistics::SetCompletedArtworks(int value) {
    completedArtworks = value;
    AnalyticsStats().SetUserProperty(UserProperties::TotalPictures, std::to_string(value));
}

}
