#pragma once

#include "framework/container/FluentDescriptor.h"
#include "framework/general/abstraction/AbTests.h"
#include "framework/general/abstraction/Analytics.h"
#include "framework/general/abstraction/Notifications.h"
#include "framework/general/abstraction/Privacy.h"

namespace Modules::General {

class IStatisticsManager;
class ISystemPopupService;
namespace Abstraction {
class IAdvertisingManager;
class IAdvertisingManagerSettings;
class ISoundManager;
}

// The way from anywhere to the program's services.
namespace Services {

using Halvex::Ioc::IServiceContainer;
using Halvex::Ioc::ServiceObject;

Halvex::Ioc::ServiceContainer& Container();

// The service that is registered for an interface. Without one, the first answers nothing and the second throws.
template <class T> std::shared_ptr<T> GetService() { return Halvex::Ioc::GetService<T>(Container()); }
template <class T> std::shared_ptr<T> GetRequiredService() { return Halvex::Ioc::GetRequiredService<T>(Container()); }

// The services that are asked for often: each is looked up until it is there, then remembered.
std::shared_ptr<Abstraction::IAdvertisingManager> AdvertisingManager();
std::shared_ptr<Abstraction::ISoundManager> SoundManager(); // always empty: nobody implements it
std::shared_ptr<Abstraction::IAbTestService> AbTestService();
std::shared_ptr<Abstraction::IAdvertisingManagerSettings> AdvertisingManagerSettings();
std::shared_ptr<IStatisticsManager> StatisticsManager();
std::shared_ptr<Abstraction::IAtTrackingManager> AtTrackingManager();
std::shared_ptr<Abstraction::IAnalyticsManager> AnalyticsManager();
std::shared_ptr<Abstraction::IAnalyticsProcessor> AnalyticsProcessor();
std::shared_ptr<Abstraction::IAnalyticsManagerSettings> AnalyticsManagerSettings();
std::shared_ptr<Abstraction::INotificationManager> NotificationManager();
std::shared_ptr<Abstraction::IPrivacyManager> PrivacyManager();
std::shared_ptr<ISystemPopupService> SystemPopupService();
std::shared_ptr<Abstraction::IEventsSamplingService> EventsSamplingService();

// A registration of TService, found as TInterface, that still wants its lifetime.
template <class TInterface, class TService> auto CreateService() {
    return Halvex::Ioc::CreateService<TService>(Container()).template BindTo<TInterface>();
}
template <class TInterface, class TService> auto CreateService(std::shared_ptr<TService> instance) {
    return CreateService<TInterface, TService>().SetImplementationInstance(std::move(instance));
}
// The same for an instance that is only known by its interface; no registration for one of another class.
template <class TInterface, class TService>
requires(!std::is_same_v<TInterface, TService>) auto CreateService(const std::shared_ptr<TInterface>& instance) {
    auto service = std::dynamic_pointer_cast<TService>(instance);
    return service ? std::optional(CreateService<TInterface, TService>(service)) : std::nullopt;
}
template <class TInterface, class TService> void CreateServiceScoped() {
    CreateService<TInterface, TService>().AsScoped();
}
template <class TInterface, class TService> void CreateServiceSingleton() {
    CreateService<TInterface, TService>().AsSingleton();
}
template <class TInterface, class TService> void CreateServiceSingleton(std::shared_ptr<TService> instance) {
    CreateService<TInterface, TService>(std::move(instance)).AsSingleton();
}
template <class TInterface, class TService>
requires(!std::is_same_v<TInterface, TService>) void CreateServiceSingleton(
    const std::shared_ptr<TInterface>& instance) {
    if (auto service = CreateService<TInterface, TService>(instance)) service->AsSingleton();
}

// Registers scene components and settings assets, which the scene owns.
template <class T> auto CreateEngineService() { return Halvex::Ioc::CreateEngineService<T>(Container()); }
template <class TInterface, class TService> auto CreateEngineService(Engine::Ref<TService> instance) {
    return Halvex::Ioc::CreateEngineService<TService>(Container())
        .template BindTo<TInterface>()
        .SetInstantiateOnDemand(false)
        .SetImplementationInstance(instance)
        .SetUseInstance();
}

}

}
