#include "game/player/statistics/BoostersTracker.h"

#include "game/player/statistics/AnalyticsStatistics.h"

namespace Game::BoostersTracker {

void TrackClick(const std::string& source) { AnalyticsStats().Track("booster_click", {{"source", source}}); }
void TrackGet(const std::string& source, int count) {
    AnalyticsStats().Track("booster_get", {{"source", source}, {"booster_count", count}});
}
void TrackUse(const std::string& source) { AnalyticsStats().TrackPicture("booster_used", {{"source", source}}); }
void TrackOffer(const std::string& source) { AnalyticsStats().Track("booster_offer", {{"source", source}}); }
void TrackProlong(float seconds) {
    AnalyticsStats().Track(
        "booster_prolong", {{"prolong_time", Engine::TimeSpan::FromSeconds(seconds).TotalMinutes()}});
}

}
