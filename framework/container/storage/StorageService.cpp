#include "framework/container/storage/StorageService.h"

#include "framework/container/FluentDescriptor.h"
#include "phone/Java.h"

namespace Modules::Halvex {

std::shared_ptr<IStorageService> ActiveStorage() {
    auto host = AppHost::Instance();
    if (!host) throw Engine::InvalidOperationError("No application host is active.");
    return host->StorageService();
}

std::filesystem::path StorageServiceAndroid::GetScopeLocation(StorageScope scope) {
    static const Phone::JavaClass java("org.halvex.foundation.storage.StorageService");
    static const std::filesystem::path internal = java.CallStatic<std::string>("getInternalStoragePath"), cache = java.CallStatic<std::string>("getCacheStoragePath");
    switch (scope) {
    case StorageScope::Roaming: return internal / "Roaming";
    case StorageScope::Local: return internal / "Local";
    case StorageScope::Cache: return cache;
    default: throw Engine::NotImplementedError("Unable to determine a root path for storage scope '$Undefined'");
    }
}

Engine::Task<> StorageServicePlugin::ConfigureAsync(IAppHost& host) {
    Ioc::AddService<StorageServiceAndroid, IStorageService>(host.ServiceContainer(), Ioc::ServiceLifetime::Singleton, {}, Ioc::ServiceBindingOptions::Exclusive);
    return Engine::Task<>::Done();
}

Engine::Task<> StorageServicePlugin::RunAsync(IAppHost& host) {
    auto service = std::dynamic_pointer_cast<StorageServiceAndroid>(host.StorageService());
    if (!service) throw Engine::InvalidCastError("The storage service isn't the plug-in's own.");
    host.AppLifecycleDispatcher().Add(service, AppHostLayer::PostInternal, -1000);
    service->Run(Config);
    return Engine::Task<>::Done();
}

CommonAppHostBuilder& AddStorageService(CommonAppHostBuilder& builder) { return builder.AddPlugin(std::make_shared<StorageServicePlugin>()); }

CommonAppHostBuilder& ConfigureStorageService(CommonAppHostBuilder& builder, const std::function<void(StorageServiceConfig&)>& configure) {
    auto plugin = builder.GetPlugin<StorageServicePlugin>();
    if (!plugin) throw Engine::InvalidOperationError("The builder has no storage service.");
    return configure(plugin->Config), builder;
}

}
