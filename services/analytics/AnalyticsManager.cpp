#include "services/analytics/AnalyticsManager.h"

#include "engine/core/Log.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"

namespace Modules::Analytics {

DESCRIBED(AnalyticsManager::CachedEvent)
DESCRIBED(AnalyticsManager)

static constexpr const char* AnalyticsCache = "analytics_cache";

AnalyticsManager::AnalyticsManager()
    : cachedEvents(General::CustomPreferences::GetObjectValue<std::vector<CachedEvent>>(AnalyticsCache)) {}

std::shared_ptr<General::Abstraction::IAnalyticsManager> AnalyticsManager::Instance() {
    return General::Services::AnalyticsManager();
}

void AnalyticsManager::Send(
    std::optional<std::string> type, const std::string& eventName, const EventParameters& parameters) {
    std::lock_guard guard(lock);
    cachedEvents.push_back({std::move(type), eventName, parameters});
    auto processor = General::Services::AnalyticsProcessor();
    if (!processor) return General::CustomPreferences::SetObjectValue(AnalyticsCache, cachedEvents);

    auto events = std::exchange(cachedEvents, {});
    if (events.size() > 1) General::CustomPreferences::DeleteKey(AnalyticsCache);
    for (const CachedEvent& event : events) {
        const Engine::Type* service = event.type ? Engine::Type::Find(*event.type) : nullptr;
        if (service)
            processor->SendEvent(*service, event.eventName, event.parameters);
        else if (!event.type)
            processor->SendEvent(event.eventName, event.parameters);
        else // an earlier version had this service
            Engine::Log::Warning("Nobody gets the event " + event.eventName + ": there is no " + *event.type + ".");
    }
}

}
