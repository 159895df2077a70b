#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "framework/container/EventAggregator.h"
#include "framework/container/ServiceContainer.h"
#include "framework/container/host/AppLifecycleDispatcher.h"

namespace Modules::Halvex {

class IStorageService;

// A program made of plug-ins: what they share, and its start.
class IAppHost : public Engine::Interface {
public:
    virtual Ioc::IServiceContainer& ServiceContainer() = 0;
    virtual Halvex::EventAggregator& EventAggregator() = 0;
    virtual Halvex::AppLifecycleDispatcher& AppLifecycleDispatcher() = 0;
    // Throws when no plug-in has brought a storage service.
    virtual std::shared_ptr<IStorageService> StorageService() = 0;
    virtual Engine::Task<> RunAsync() = 0;
};

// The one host that is at work.
namespace AppHost {

std::shared_ptr<IAppHost> Instance();
// Makes this the host at work; throws when there is another one.
void AttachAppHost(std::shared_ptr<IAppHost> host);
void DetachAppHost(const std::shared_ptr<IAppHost>& host);
// A builder that has the storage service already.
CommonAppHostBuilder CreateDefault();

}

// What ends first stands last: services may use the bus until they have gone.
struct AppHostParts {
    std::shared_ptr<EventAggregator> eventAggregator;
    std::shared_ptr<Ioc::IServiceContainer> serviceContainer;
    std::shared_ptr<AppLifecycleDispatcher> appLifecycleDispatcher;
    std::shared_ptr<AppHostPluginsHub> plugins;
};

// Starts its plug-ins layer by layer, each layer configured and running before the next one, then launches. The
// lifecycle handlers hear of launch and resume before the events' listeners, of pause and quit after them.
class CommonAppHost : public IAppHost, public std::enable_shared_from_this<CommonAppHost> {
public:
    explicit CommonAppHost(AppHostParts parts) : parts(std::move(parts)) {}
    Engine::EventOf<CommonAppHost> AppLaunch, AppResume, AppPause, AppQuit;

    Ioc::IServiceContainer& ServiceContainer() override { return *parts.serviceContainer; }
    Halvex::EventAggregator& EventAggregator() override { return *parts.eventAggregator; }
    Halvex::AppLifecycleDispatcher& AppLifecycleDispatcher() override { return *parts.appLifecycleDispatcher; }
    std::shared_ptr<IStorageService> StorageService() override;
    // What a failed start has done already stays.
    Engine::Task<> RunAsync() override { return Run(shared_from_this()); }

    // What happens to the program. A call out of turn does nothing. Launching ends with a resume, and quitting begins
    // with a pause.
    void Launch();
    void Resume();
    void Pause();
    // Ends the host. Everybody hears of it, whoever fails; the errors are thrown together at the end.
    void Quit();

protected:
    // Starts the phone's part of the host.
    virtual Engine::Task<> RunAsyncImpl();

private:
    static Engine::Task<> Run(std::shared_ptr<CommonAppHost> self);
    AppHostParts parts;
    std::shared_ptr<IStorageService> storageService;
    bool isLaunched = false, isPaused = true, isQuitting = false;
    DESCRIBE(CommonAppHost, (IAppHost))
};

// For devices without a phone's part.
class CommonAppHostDummy : public CommonAppHost {
public:
    using CommonAppHost::CommonAppHost;

protected:
    Engine::Task<> RunAsyncImpl() override { return Engine::Task<>::Done(); }
};

// Tells the host what happens to the program.
class CommonAppHostBehaviour : public Engine::Component {
public:
    std::shared_ptr<CommonAppHost> appHost;

protected:
    void OnApplicationPause(bool isPaused) override;
    void OnDestroy() override;
    DESCRIBE(CommonAppHostBehaviour, Engine::Component)
};

// Collects the parts of a host. Containers and event buses that are in use already can't be replaced.
class CommonAppHostBuilder {
public:
    Ioc::IServiceContainer& ServiceContainer() { return *parts.serviceContainer; }
    CommonAppHostBuilder& SetServiceContainer(std::shared_ptr<Ioc::IServiceContainer> container);
    CommonAppHostBuilder& SetEventAggregator(std::shared_ptr<EventAggregator> aggregator);
    CommonAppHostBuilder& AddAppLifecycleHandler(AppLifecycleDispatcher::Handler handler);
    CommonAppHostBuilder& AddPlugin(const AppHostPlugin& plugin);
    template <class T> std::shared_ptr<T> GetPlugin() const { return parts.plugins->GetPlugin<T>(); }
    template <class Host = CommonAppHost> std::shared_ptr<CommonAppHost> Build() const {
        return Register(std::make_shared<Host>(parts));
    }
    // The log tells how the start has ended.
    Engine::Task<> BuildAndRunAsync(AppLifecycleDispatcher::Handler handler = {});

private:
    std::shared_ptr<CommonAppHost> Register(std::shared_ptr<CommonAppHost> host) const;
    AppHostParts parts{std::make_shared<EventAggregator>(), std::make_shared<Ioc::ServiceContainer>(),
        std::make_shared<AppLifecycleDispatcher>(), std::make_shared<AppHostPluginsHub>()};
};

}
