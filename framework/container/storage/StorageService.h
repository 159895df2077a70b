#pragma once

#include <filesystem>

#include "framework/container/host/AppHost.h"
#include "framework/container/storage/DataSourceHub.h"

namespace Modules::Halvex {

// Knows where data may be kept, and what is kept. All of it is saved whenever the program pauses.
class IStorageService : public Engine::Interface {
public:
    virtual DataSourceHub& DataSources() = 0;
    virtual IDataSourceFactory& DataSourceFactory() = 0;
    // Throws for an undefined scope.
    virtual std::filesystem::path GetScopeLocation(StorageScope scope) = 0;
};

// The storage service of the host at work; throws when there is no host.
std::shared_ptr<IStorageService> ActiveStorage();

struct StorageServiceConfig {
    std::shared_ptr<DataSourceHub> DataSources = std::make_shared<DataSourceHub>();
    std::shared_ptr<IDataSourceFactory> DataSourceFactory = std::make_shared<IDataSourceFactory>();
};

class StorageServiceBase : public IStorageService, public IAppLifecycleHandler {
public:
    DataSourceHub& DataSources() override { return *config.DataSources; }
    IDataSourceFactory& DataSourceFactory() override { return *config.DataSourceFactory; }
    void Run(StorageServiceConfig value) { config = std::move(value); }
    void OnAppPause() override { DataSources().SaveAll(); }

protected:
    // Folders "Roaming", "Local" and "Cache" below the root.
    static std::filesystem::path GetScopeDefaultLocation(const std::filesystem::path& root, StorageScope scope);

private:
    StorageServiceConfig config;
    DESCRIBE(StorageServiceBase, (IStorageService, IAppLifecycleHandler))
};

// Keeps data in the folders that the phone names.
class StorageServiceAndroid : public StorageServiceBase {
public:
    std::filesystem::path GetScopeLocation(StorageScope scope) override;
    DESCRIBE(StorageServiceAndroid, StorageServiceBase)
};

// Keeps data in the program's own folders, on devices without the phone's part.
class StorageServiceGeneric : public StorageServiceBase {
public:
    std::filesystem::path GetScopeLocation(StorageScope scope) override;
    DESCRIBE(StorageServiceGeneric, StorageServiceBase)
};

// Brings the storage service into a host. It is told of a pause after the program's own handlers.
class StorageServicePlugin : public IAppHostPlugin {
public:
    StorageServiceConfig Config;
    AppHostLayer Layer() const override { return AppHostLayer::PostInternal; }
    Engine::Task<> ConfigureAsync(IAppHost& host) override;
    Engine::Task<> RunAsync(IAppHost& host) override;
};

CommonAppHostBuilder& AddStorageService(CommonAppHostBuilder& builder);
// Changes the settings of the builder's storage service; only before the host runs.
CommonAppHostBuilder& ConfigureStorageService(
    CommonAppHostBuilder& builder, const std::function<void(StorageServiceConfig&)>& configure);

}
