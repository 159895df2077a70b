#include "game/player/statistics/BoostersTracker.h"

#include "game/player/statistics/StatsManager.h"

namespace Game::BoostersTracker {

static void Send(const char* eventName, EventParameters own) {
    own.merge(AnalyticsStatistics::CommonParameters());
    AnalyticsStats().SendGameEvent(eventName, own);
}

void TrackClick(const std::string& source) { Send("booster_click", {{"source", source}}); }
void TrackGet(const std::string& source, int count) {
    Send("booster_get", {{"source", source}, {"booster_count", count}});
}
void TrackUse(const std::string& source) {
    const auto& picture = AnalyticsStatistics::currentPicture;
    Send("booster_used", {{"source", source}, {"picture_type", picture.name}, {"collection_id", picture.collectionId}});
}
void TrackOffer(const std::string& source) { Send("booster_offer", {{"source", source}}); }
void TrackProlong(float seconds) {
    Send("booster_prolong", {{"prolong_time", Engine::TimeSpan::FromSeconds(seconds).TotalMinutes()}});
}

}
