#include "framework/foundation/StoragesManager.h"

#include "engine/core/Log.h"

namespace Halvex {

StoragesManager& StoragesManager::Instance() {
    static auto& manager = *new StoragesManager;
    return manager;
}

StoragesManager::StoragesManager() {
    RegisterStorage(std::make_shared<PlatformFileSystemStorage>());
    RegisterStorage(std::make_shared<PreferencesStorage>());
    RegisterStorage(std::make_shared<InMemoryKeyValueStorage>());
}

template <class Value> static bool Register(std::map<std::string, Value>& table, const std::string& id,
    const Value& value, bool force, const std::string& refusal) {
    if (force) table.erase(id);
    if (table.emplace(id, value).second) return true;
    Engine::Log::Error(refusal);
    return false;
}

bool StoragesManager::RegisterStorage(const Storage& storage, bool force) {
    std::string id = storage->Id();
    return Register(storages, id, storage, force,
        "Failed to register a storage with id = '" + id +
            "' because another storage with same id is already registered.");
}
bool StoragesManager::RegisterFileDefinition(const FileDefinition& definition, bool force) {
    const std::string& id = definition->FileId();
    return Register(definitions, id, definition, force,
        "Failed to register a storage file definition with id = '" + id +
            "' because another one with same id is already registered.");
}

IStorage* StoragesManager::StorageOf(const IStorageFileDefinition& definition, const char* task) const {
    auto found = storages.find(definition.StorageId());
    if (found != storages.end()) return found->second.get();
    Engine::Log::Error(std::string("Failed to ") + task + " file (id = '" + definition.FileId() +
        "') because storage with id = '" + definition.StorageId() + "' is not registered");
    return nullptr;
}
const IStorageFileDefinition* StoragesManager::DefinitionOf(const std::string& fileId, const char* task) const {
    auto found = definitions.find(fileId);
    if (found != definitions.end()) return found->second.get();
    Engine::Log::Error(
        std::string("Failed to ") + task + " file with id = '" + fileId + "' because it's not registered");
    return nullptr;
}

static constexpr const char *Saving = "save", *Loading = "load", *Deleting = "delete", *Checking = "check existence of";

bool StoragesManager::SaveFile(const IStorageFileDefinition& definition, const IStorageFileData& object) {
    IStorage* storage = StorageOf(definition, Saving);
    return storage && storage->Save(definition, object);
}
StorageData StoragesManager::LoadFile(const IStorageFileDefinition& definition) {
    IStorage* storage = StorageOf(definition, Loading);
    return storage ? storage->Load(definition) : nullptr;
}
bool StoragesManager::DeleteFile(const IStorageFileDefinition& definition) {
    IStorage* storage = StorageOf(definition, Deleting);
    return storage && storage->Delete(definition);
}
bool StoragesManager::FileExists(const IStorageFileDefinition& definition) {
    IStorage* storage = StorageOf(definition, Checking);
    return storage && storage->Exists(definition);
}

bool StoragesManager::SaveFile(const std::string& fileId, const IStorageFileData& object) {
    auto* definition = DefinitionOf(fileId, Saving);
    return definition && SaveFile(*definition, object);
}
StorageData StoragesManager::LoadFile(const std::string& fileId) {
    auto* definition = DefinitionOf(fileId, Loading);
    return definition ? LoadFile(*definition) : nullptr;
}
bool StoragesManager::DeleteFile(const std::string& fileId) {
    auto* definition = DefinitionOf(fileId, Deleting);
    return definition && DeleteFile(*definition);
}
bool StoragesManager::FileExists(const std::string& fileId) {
    auto* definition = DefinitionOf(fileId, Checking);
    return definition && FileExists(*definition);
}

void StoragesManager::DeleteAllFiles() {
    for (const auto& [id, definition] : std::exchange(definitions, {})) DeleteFile(*definition);
}

}
