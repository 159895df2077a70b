#include "framework/container/host/AppHost.h"

#include <sstream>
#include <thread>

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "framework/container/FluentDescriptor.h"
#include "framework/container/storage/StorageService.h"
#include "phone/Java.h"

namespace Modules::Halvex {

DESCRIBED(CommonAppHost)
DESCRIBED(CommonAppHostBehaviour)

static std::shared_ptr<IAppHost> instance;

std::shared_ptr<IAppHost> AppHost::Instance() { return instance; }

void AppHost::AttachAppHost(std::shared_ptr<IAppHost> host) {
    if (instance && host && host != instance)
        throw Engine::InvalidOperationError("Another application host is already active.");
    instance = std::move(host);
}

void AppHost::DetachAppHost(const std::shared_ptr<IAppHost>& host) {
    if (instance == host)
        instance = nullptr;
    else
        Engine::Log::Warning("Failed to detach application host because it is not attached.");
}

CommonAppHostBuilder AppHost::CreateDefault() {
    CommonAppHostBuilder builder;
    AddStorageService(builder);
    return builder;
}

std::shared_ptr<IStorageService> CommonAppHost::StorageService() {
    if (!storageService) storageService = Ioc::GetRequiredService<IStorageService>(ServiceContainer());
    return storageService;
}

Engine::Task<> CommonAppHost::RunAsyncImpl() {
    Phone::JavaClass("org.halvex.foundation.apphost.AppHost").CallStatic("run");
    return Engine::Task<>::Done();
}

Engine::Task<> CommonAppHost::Run(std::shared_ptr<CommonAppHost> self) {
    AppHost::AttachAppHost(self);
    auto object = Engine::SceneObject::Create("HalvexAppHost");
    object->SetSurvivesLoads(true);
    object->AddComponent<CommonAppHostBehaviour>()->appHost = self;
    co_await self->RunAsyncImpl();
    AppHostPluginsHub::Chunks chunks = self->parts.plugins->GetChunks();
    for (const auto& [layer, chunk] : chunks) {
        for (const AppHostPlugin& plugin : chunk) {
            co_await plugin->ConfigureAsync(*self);
        }
        for (const AppHostPlugin& plugin : chunk) {
            co_await plugin->RunAsync(*self);
        }
    }
    self->Launch();
}

void CommonAppHost::Launch() {
    if (std::exchange(isLaunched, true)) return;
    AppLifecycleDispatcher().CallForward(&IAppLifecycleHandler::OnAppLaunch);
    AppLaunch();
    Resume();
}

void CommonAppHost::Resume() {
    if (!isLaunched || !std::exchange(isPaused, false)) return;
    AppLifecycleDispatcher().CallForward(&IAppLifecycleHandler::OnAppResume);
    AppResume();
}

void CommonAppHost::Pause() {
    if (!isLaunched || std::exchange(isPaused, true)) return;
    AppPause();
    AppLifecycleDispatcher().CallBackward(&IAppLifecycleHandler::OnAppPause);
}

void CommonAppHost::Quit() {
    if (!isLaunched || std::exchange(isQuitting, true)) return;
    auto self = shared_from_this(); // whoever hears of it may let go of the host
    std::vector<std::exception_ptr> errors;
    auto guarded = [&](auto step) {
        try {
            step();
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    };
    guarded([this] { Pause(); });
    guarded([this] { AppQuit(); });
    for (const auto& error : AppLifecycleDispatcher().CallAllBackward(&IAppLifecycleHandler::OnAppQuit))
        errors.push_back(error);
    isLaunched = isQuitting = false;
    AppHost::DetachAppHost(self);
    if (!errors.empty()) throw Engine::AggregateError(std::move(errors));
}

void CommonAppHostBehaviour::OnApplicationPause(bool isPaused) {
    if (appHost) isPaused ? appHost->Pause() : appHost->Resume();
}

void CommonAppHostBehaviour::OnDestroy() {
    if (auto host = std::exchange(appHost, nullptr)) host->Quit();
}

static void CheckUnused(bool isUsed, const std::string& part) {
    if (isUsed)
        throw Engine::InvalidOperationError("Failed to change a " + part +
            " implementation because current implementation is already in use. To avoid this issue you should call "
            "Set" +
            part + " on top before any other methods of IAppHostBuilder.");
}

CommonAppHostBuilder& CommonAppHostBuilder::SetServiceContainer(std::shared_ptr<Ioc::IServiceContainer> container) {
    static const int OwnServices = Ioc::ServiceContainer().Count();
    CheckUnused(ServiceContainer().Count() > OwnServices, "ServiceContainer");
    if (container) parts.serviceContainer = std::move(container);
    return *this;
}

CommonAppHostBuilder& CommonAppHostBuilder::SetEventAggregator(std::shared_ptr<EventAggregator> aggregator) {
    CheckUnused(parts.eventAggregator->SubscribersCount() > 0, "EventAggregator");
    if (aggregator) parts.eventAggregator = std::move(aggregator);
    return *this;
}

CommonAppHostBuilder& CommonAppHostBuilder::AddAppLifecycleHandler(AppLifecycleDispatcher::Handler handler) {
    parts.appLifecycleDispatcher->Add(std::move(handler));
    return *this;
}

CommonAppHostBuilder& CommonAppHostBuilder::AddPlugin(const AppHostPlugin& plugin) {
    parts.plugins->AddPlugin(plugin);
    if (plugin) plugin->Setup(*this);
    return *this;
}

std::shared_ptr<CommonAppHost> CommonAppHostBuilder::Register(std::shared_ptr<CommonAppHost> host) const {
    // The host owns the container, so the container only knows the way to it.
    Ioc::CreateService<CommonAppHost>(*parts.serviceContainer)
        .BindTo<IAppHost>(Ioc::ServiceBindingOptions::Exclusive)
        .SetImplementationFactory(
            [weak = std::weak_ptr(host)](Ioc::IServiceProvider&) { return Ioc::ServiceObject(weak.lock()); })
        .AsTransient();
    return host;
}

Engine::Task<> CommonAppHostBuilder::BuildAndRunAsync(AppLifecycleDispatcher::Handler handler) {
    AddAppLifecycleHandler(std::move(handler));
    Engine::Task<> run = Build()->RunAsync();
    run.OnMain([](const Engine::Task<>& ended) {
        std::ostringstream thread;
        thread << std::this_thread::get_id();
        Engine::Log::Information("Thread Id = " + thread.str());
        if (ended.Error()) Engine::Log::Exception(ended.Error());
    });
    return run;
}

}
