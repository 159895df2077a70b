#include "game/player/statistics/AnalyticsStatistics.h"

#include <algorithm>

#include "engine/device/Analytics.h"
#include "engine/device/Application.h"
#include "framework/general/start/Services.h"
#include "game/player/statistics/StatsManager.h"
#include "services/analytics/FirebaseManager.h"
#include "services/analytics/ZkAppsFlyerManager.h"

namespace Game {

// A service of analytics; empty until the services have started.
template <class T> static std::shared_ptr<T> FindService() {
    auto processor = Modules::General::Services::AnalyticsProcessor();
    return processor ? processor->GetService<T>() : nullptr;
}
static auto Firebase() { return FindService<Modules::Analytics::FirebaseAnalyticsServiceImplementor>(); }
static auto AppsFlyer() { return FindService<Modules::Analytics::AppsFlyerAnalyticsServiceImplementor>(); }

bool AnalyticsKeys::UA::Contains(const std::vector<int>& numbers, int number) {
    return std::find(numbers.begin(), numbers.end(), number) != numbers.end();
}

bool AnalyticsStatistics::IsEventsSendAvailable() { return !Engine::Application::IsDebugBuild(); }

void AnalyticsStatistics::SendSimpleEvent(const std::string& eventName, AnalyticsType destinations) {
    if (eventName.empty() || !IsEventsSendAvailable()) return;
    auto goesTo = [&](AnalyticsType destination) {
        return static_cast<int>(destinations) & static_cast<int>(destination);
    };
    if (goesTo(AnalyticsType::Engine)) Engine::Analytics::SendEvent(eventName);
    if (auto service = goesTo(AnalyticsType::AppsFlyer) ? AppsFlyer() : nullptr) service->SendEvent(eventName, {});
    if (auto service = goesTo(AnalyticsType::Firebase) ? Firebase() : nullptr) service->SendEvent(eventName, {});
}

void AnalyticsStatistics::SendGameEvent(const std::string& eventName, const EventParameters& parameters) {
    if (eventName.empty() || !IsEventsSendAvailable()) return;
    std::map<std::string, std::string> texts;
    for (const auto& [key, value] : parameters) texts[key] = value.text;
    Engine::Analytics::SendEvent(eventName, texts);
    if (auto service = Firebase()) service->SendEvent(eventName, texts);
}

void AnalyticsStatistics::SetUserProperty(const std::string& propertyName, const std::string& value) {
    if (auto service = Firebase()) service->SetUserProperty(propertyName, value);
}

void AnalyticsStatistics::Track(const std::string& eventName, EventParameters own, Minutes form) {
    auto stats = StatsManager::Instance();
    double minutes = form == Minutes::Whole
        ? stats->CommonStats().MinutesInGame()
        : Engine::TimeSpan::FromSeconds(stats->CommonStats().SecondsInGame()).TotalMinutes();
    own.merge(EventParameters{{"picture_number", stats->GameStats().CompletedArtworks()},
        {"session_number", stats->GameStats().SessionsCount()}, {"minutes_in_game", minutes}});
    SendGameEvent(eventName, own);
}

void AnalyticsStatistics::TrackPicture(const std::string& eventName, EventParameters own) {
    own.merge(EventParameters{{"picture_type", currentPicture.name}, {"collection_id", currentPicture.collectionId}});
    Track(eventName, std::move(own));
}

}
