#pragma once

#include "framework/general/abstraction/AbTests.h"
#include "framework/general/abstraction/Analytics.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::AbTest {

// Draws once whether this device leaves out the frequent events, of which a few devices tell enough.
class SamplingService : public General::Abstraction::IEventsSamplingService, public General::IInitializableService {
public:
    bool IsBlockingEventsEnabled() const override { return isBlockingEventsEnabled; }
    const std::vector<std::string>& BlockedEventsList() const override { return blockedEventsList; }
    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

private:
    struct SamplingServiceStorage {
        std::vector<std::string> EventSamplingData;
        std::optional<bool> IsEventSamplingEnabled; // absent until the device has drawn
        bool IsEventSamplingMigrated = false;       // the device has had its second draw
        DESCRIBE(SamplingServiceStorage, (), EventSamplingData, IsEventSamplingEnabled, IsEventSamplingMigrated)
    };
    bool isBlockingEventsEnabled = false;
    std::vector<std::string> blockedEventsList;

    DESCRIBE(SamplingService, (General::Abstraction::IEventsSamplingService, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

}
