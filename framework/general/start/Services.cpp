#include "framework/general/start/Services.h"

#include <atomic>

#include "engine/core/Type.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/abstraction/Sound.h"
#include "framework/general/device/ISystemPopupService.h"
#include "framework/general/storage/IStatisticsManager.h"

namespace Modules::General {

std::string ToText(InitializationStatus status) { return Engine::NameOf(status); }

namespace Services {

Halvex::Ioc::ServiceContainer& Container() {
    // Never destroyed: services may be asked for until the very end.
    static auto& container = *new Halvex::Ioc::ServiceContainer;
    return container;
}

// A service that isn't there yet, or no longer, is looked up again at the next call.
template <class T> static std::shared_ptr<T> Kept() {
    static auto& kept = *new std::atomic<std::shared_ptr<const ServiceObject>>;
    auto service = kept.load();
    if (!service || !*service)
        kept = service = std::make_shared<const ServiceObject>(Container().GetService(Engine::TypeOf<T>()));
    return service->As<T>();
}

std::shared_ptr<Abstraction::IAdvertisingManager> AdvertisingManager() {
    return Kept<Abstraction::IAdvertisingManager>();
}
std::shared_ptr<Abstraction::ISoundManager> SoundManager() { return Kept<Abstraction::ISoundManager>(); }
std::shared_ptr<Abstraction::IAbTestService> AbTestService() { return Kept<Abstraction::IAbTestService>(); }
std::shared_ptr<Abstraction::IAdvertisingManagerSettings> AdvertisingManagerSettings() {
    return Kept<Abstraction::IAdvertisingManagerSettings>();
}
std::shared_ptr<IStatisticsManager> StatisticsManager() { return Kept<IStatisticsManager>(); }
std::shared_ptr<Abstraction::IAtTrackingManager> AtTrackingManager() { return Kept<Abstraction::IAtTrackingManager>(); }
std::shared_ptr<Abstraction::IAnalyticsManager> AnalyticsManager() { return Kept<Abstraction::IAnalyticsManager>(); }
std::shared_ptr<Abstraction::IAnalyticsProcessor> AnalyticsProcessor() {
    return Kept<Abstraction::IAnalyticsProcessor>();
}
std::shared_ptr<Abstraction::IAnalyticsManagerSettings> AnalyticsManagerSettings() {
    return Kept<Abstraction::IAnalyticsManagerSettings>();
}
std::shared_ptr<Abstraction::INotificationManager> NotificationManager() {
    return Kept<Abstraction::INotificationManager>();
}
std::shared_ptr<Abstraction::IPrivacyManager> PrivacyManager() { return Kept<Abstraction::IPrivacyManager>(); }
std::shared_ptr<ISystemPopupService> SystemPopupService() { return Kept<ISystemPopupService>(); }
std::shared_ptr<Abstraction::IEventsSamplingService> EventsSamplingService() {
    return Kept<Abstraction::IEventsSamplingService>();
}

}

}
