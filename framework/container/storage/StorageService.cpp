#include "framework/container/storage/StorageService.h"

#include "engine/device/Application.h"
#include "framework/container/FluentDescriptor.h"
#include "phone/Java.h"

namespace Modules::Halvex {

DESCRIBED(StorageServiceBase)
DESCRIBED(StorageServiceAndroid)
DESCRIBED(StorageServiceGeneric)

std::shared_ptr<IStorageService> ActiveStorage() {
    auto host = AppHost::Instance();
    if (!host) throw Engine::InvalidOperationError("No application host is active.");
    return host->StorageService();
}

std::filesystem::path StorageServiceBase::GetScopeDefaultLocation(
    const std::filesystem::path& root, StorageScope scope) {
    switch (scope) {
    case StorageScope::Roaming: return root / "Roaming";
    case StorageScope::Local: return root / "Local";
    case StorageScope::Cache: return root / "Cache";
    default: throw Engine::NotImplementedError("Unable to determine a root path for storage scope '$Undefined'");
    }
}

std::filesystem::path StorageServiceAndroid::GetScopeLocation(StorageScope scope) {
    static const Phone::JavaClass java("org.halvex.foundation.storage.StorageService");
    static const std::filesystem::path internal = java.CallStatic<std::string>("getInternalStoragePath"),
                                       cache = java.CallStatic<std::string>("getCacheStoragePath");
    return scope == StorageScope::Cache ? cache : GetScopeDefaultLocation(internal, scope);
}

std::filesystem::path StorageServiceGeneric::GetScopeLocation(StorageScope scope) {
    return scope == StorageScope::Cache ? Engine::Application::CacheFolder()
                                        : GetScopeDefaultLocation(Engine::Application::DataFolder(), scope);
}

Engine::Task<> StorageServicePlugin::ConfigureAsync(IAppHost& host) {
    Ioc::AddService<StorageServiceAndroid, IStorageService>(
        host.ServiceContainer(), Ioc::ServiceLifetime::Singleton, {}, Ioc::ServiceBindingOptions::Exclusive);
    return Engine::Task<>::Done();
}

Engine::Task<> StorageServicePlugin::RunAsync(IAppHost& host) {
    auto service = std::dynamic_pointer_cast<StorageServiceBase>(host.StorageService());
    if (!service) throw Engine::InvalidCastError("The storage service can't be set up by its plug-in.");
    host.AppLifecycleDispatcher().Add(service, AppHostLayer::PostInternal, -1000);
    service->Run(Config);
    return Engine::Task<>::Done();
}

CommonAppHostBuilder& AddStorageService(CommonAppHostBuilder& builder) {
    return builder.AddPlugin(std::make_shared<StorageServicePlugin>());
}

CommonAppHostBuilder& ConfigureStorageService(
    CommonAppHostBuilder& builder, const std::function<void(StorageServiceConfig&)>& configure) {
    auto plugin = builder.GetPlugin<StorageServicePlugin>();
    if (!plugin) throw Engine::InvalidOperationError("The builder has no storage service.");
    configure(plugin->Config);
    return builder;
}

}
