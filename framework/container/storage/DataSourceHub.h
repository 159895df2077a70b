#pragma once

#include <map>

#include "framework/container/storage/DataSource.h"

namespace Modules::Halvex {

// Every data source of the program, by its identifier.
class DataSourceHub {
public:
    using Source = std::shared_ptr<DataSource>;
    // Throws when another source has the same identifier.
    void Add(Source source);
    bool Remove(const std::string& identifier) { return dataSources.erase(identifier) > 0; }
    // Only this very source; another one with its identifier stays.
    bool Remove(const Source& source) { return Contains(source) && Remove(source->Identifier()); }
    bool Contains(const std::string& identifier) const { return dataSources.contains(identifier); }
    bool Contains(const Source& source) const { return source && GetDataSource(source->Identifier()) == source; }
    void Clear() { dataSources.clear(); }
    int Count() const { return static_cast<int>(dataSources.size()); }
    const std::map<std::string, Source>& Sources() const { return dataSources; }
    // Empty for an unknown identifier.
    Source GetDataSource(const std::string& identifier) const;
    // The source that keeps a class's object; throws when the source of that name keeps another class.
    Source GetDataSource(const Engine::Type& modelType, const std::string& identifier = {}) const;

    // One that fails doesn't keep the others from their turn; at the end all errors are thrown.
    void SaveAll();
    void CloseAll(bool save);
    void DeleteAll();

private:
    void ForAll(const char* name, const std::function<void(DataSource&)>& work);
    std::map<std::string, Source> dataSources;
};

// Makes the sources that nobody has set up otherwise.
class IDataSourceFactory : public Engine::Interface {
public:
    // The file "Settings.dat" in the roaming folder.
    virtual DataSourceHub::Source CreateDefaultDataSource(
        const Engine::Type& modelType, const std::string& identifier = {});
    virtual DataSourceHub::Source CreateDefaultFileSystemDataSource(const Engine::Type& modelType,
        const std::filesystem::path& path, StorageScope scope, const std::string& identifier = {});
    virtual DataSourceHub::Source CreateDefaultKeyValueDataSource(
        const Engine::Type& modelType, const std::string& key, const std::string& identifier = {});
};

// The source of a class in the active host's storage service, made and loaded when needed.
DataSourceHub::Source RequireDataSource(const Engine::Type& modelType);
// Tells the active host's storage service, if there is one, of a source that an earlier host had.
void JoinStorage(const DataSourceHub::Source& source);
// Saves what it holds and takes it out of the storage service.
void ReleaseDataSource(const DataSourceHub::Source& source);

// A data model that exists once and loads itself: class Settings : public DataModelSingleton<Settings>.
template <class T> class DataModelSingleton : public DataModel {
public:
    static T& Instance() {
        // Without a source it is still being loaded, or that has failed.
        if (!instance || !instance->Source())
            instance = RequireDataSource(Engine::TypeOf<T>())->template Model<T>();
        else
            JoinStorage(instance->Source());
        return *instance;
    }
    void Close() override {
        auto source = Source();
        if (!source) return;
        instance = source->template Model<T>(); // until its hooks have run
        ReleaseDataSource(source);
        instance = nullptr;
    }

private:
    static inline std::shared_ptr<T> instance;
    DESCRIBE_GENERIC(DataModelSingleton, (DataModel))
};

}
