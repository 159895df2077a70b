#include "framework/container/storage/DataSourceHub.h"

#include "framework/container/storage/FileSystemStorage.h"
#include "framework/container/storage/StorageService.h"

namespace Modules::Halvex {

void DataSourceHub::Add(Source source) {
    std::string identifier = source->Identifier();
    if (!dataSources.emplace(identifier, std::move(source)).second)
        throw Engine::DuplicateKeyError("There is a data source '" + identifier + "' already.");
}

DataSourceHub::Source DataSourceHub::GetDataSource(const std::string& identifier) const {
    auto found = dataSources.find(identifier);
    return found == dataSources.end() ? nullptr : found->second;
}

DataSourceHub::Source DataSourceHub::GetDataSource(const Engine::Type& modelType, const std::string& identifier) const {
    Source source = GetDataSource(identifier.empty() ? modelType.Name() : identifier);
    if (source && source->DataModelType() != modelType)
        throw Engine::InvalidCastError("Unable to reinterpret a data source of type " +
            source->DataModelType().FullName() + " as data source of type " + modelType.FullName());
    return source;
}

void DataSourceHub::ForAll(const char* name, const std::function<void(DataSource&)>& work) {
    std::vector<std::exception_ptr> errors;
    for (const auto& [identifier, source] : std::map(dataSources)) {
        try {
            work(*source);
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    }
    if (!errors.empty())
        throw Engine::AggregateError(
            std::move(errors), std::string("One or more exceptions occurred in method '") + name + "'.");
}

void DataSourceHub::SaveAll() {
    ForAll("SaveAll", [](DataSource& source) { source.Save(); });
}
void DataSourceHub::CloseAll(bool save) {
    ForAll("CloseAll", [save](DataSource& source) { source.Close(save); });
}
void DataSourceHub::DeleteAll() {
    ForAll("DeleteAll", [](DataSource& source) { source.Delete(); });
}

DataSourceHub::Source IDataSourceFactory::CreateDefaultDataSource(
    const Engine::Type& modelType, const std::string& identifier) {
    return CreateDefaultFileSystemDataSource(
        modelType, (identifier.empty() ? modelType.Name() : identifier) + ".dat", StorageScope::Roaming, identifier);
}
DataSourceHub::Source IDataSourceFactory::CreateDefaultFileSystemDataSource(const Engine::Type& modelType,
    const std::filesystem::path& path, StorageScope scope, const std::string& identifier) {
    return std::make_shared<FileSystemDataSource>(modelType, identifier, path,
        std::make_shared<CommonFileSystemStorage>(), std::make_shared<Serialization::LibraryBsonSerializer>(), scope,
        DataSourceBackupMode::KeepPreviousCopy);
}
DataSourceHub::Source IDataSourceFactory::CreateDefaultKeyValueDataSource(
    const Engine::Type& modelType, const std::string& key, const std::string& identifier) {
    return std::make_shared<KeyValueDataSource>(modelType, identifier, key, std::make_shared<PreferencesStorage>(),
        std::make_shared<Serialization::LibraryJsonSerializer>());
}

DataSourceHub::Source RequireDataSource(const Engine::Type& modelType) {
    auto storage = ActiveStorage();
    auto source = storage->DataSources().GetDataSource(modelType);
    if (!source) storage->DataSources().Add(source = storage->DataSourceFactory().CreateDefaultDataSource(modelType));
    source->Load();
    return source;
}

void JoinStorage(const DataSourceHub::Source& source) {
    auto host = AppHost::Instance();
    if (!host) return;
    auto& sources = host->StorageService()->DataSources();
    if (!sources.Contains(source->Identifier())) sources.Add(source);
}

void ReleaseDataSource(const DataSourceHub::Source& source) {
    source->Close(true);
    // The storage service may have gone already when the program ends.
    if (auto host = AppHost::Instance()) host->StorageService()->DataSources().Remove(source);
}

}
