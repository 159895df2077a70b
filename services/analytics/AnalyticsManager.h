#pragma once

#include <mutex>
#include <optional>

#include "framework/general/abstraction/Analytics.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::Analytics {

using General::Abstraction::EventParameters;
using General::Abstraction::IAnalyticsService;

// Takes every event of the framework. What comes before the services have started waits in the preferences, also beyond
// the end of the program, and goes out first. Safe from any thread.
class AnalyticsManager : public General::Abstraction::IAnalyticsManager {
public:
    AnalyticsManager();
    // The program's own, once it is registered.
    static std::shared_ptr<General::Abstraction::IAnalyticsManager> Instance();
    void SendEvent(const std::string& eventName, const EventParameters& parameters) override {
        Send({}, eventName, parameters);
    }
    void SendEvent(const Engine::Type& type, const std::string& eventName, const EventParameters& parameters) override {
        Send(type.FullName(), eventName, parameters);
    }

private:
    struct CachedEvent {
        std::optional<std::string> type; // of the only service that gets it
        std::string eventName;
        EventParameters parameters;
        DESCRIBE(CachedEvent, (), type, eventName, parameters)
    };
    void Send(std::optional<std::string> type, const std::string& eventName, const EventParameters& parameters);

    // Handlers of an event may send another one.
    std::recursive_mutex lock;
    std::vector<CachedEvent> cachedEvents;

    DESCRIBE(AnalyticsManager, (General::Abstraction::IAnalyticsManager))
    static void DescribeAttributes(Engine::Type& type) {
        General::TakePlace<General::Abstraction::IAnalyticsManager>(type, -999);
    }
};

}
