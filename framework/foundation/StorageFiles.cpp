#include "framework/foundation/StorageFiles.h"

#include "engine/core/Log.h"
#include "framework/foundation/HalvexFoundation.h"

namespace Halvex {

StorageFilesDataManager& StorageFilesDataManager::Instance() {
    static auto& manager = *new StorageFilesDataManager;
    return manager;
}

StorageFilesDataManager::StorageFilesDataManager() {
    HalvexFoundation::Instance()->LatePause += Engine::Bind(this, &StorageFilesDataManager::SaveAll);
}

static void Register(const FileDefinition& definition) {
    auto& storages = StoragesManager::Instance();
    if (!storages.IsFileRegistered(definition->FileId())) storages.RegisterFileDefinition(definition);
}

bool StorageFilesDataManager::LoadData(
    const FileDefinition& definition, const std::function<StorageData()>& getDefaultData, bool force) {
    Register(definition);
    return LoadData(definition->FileId(), getDefaultData, force);
}

bool StorageFilesDataManager::LoadData(
    const std::string& fileId, const std::function<StorageData()>& getDefaultData, bool force) {
    auto& storages = StoragesManager::Instance();
    if ((IsDataLoaded(fileId) && !force) || !storages.IsFileRegistered(fileId)) return false;
    StorageData loaded = storages.LoadFile(fileId);
    if (!loaded && getDefaultData) loaded = getDefaultData();
    if (!loaded) return false;
    data[fileId] = loaded;
    return true;
}

StorageData StorageFilesDataManager::GetData(const std::string& fileId) const {
    auto found = data.find(fileId);
    return found == data.end() ? nullptr : found->second;
}

void StorageFilesDataManager::Save(const std::string& fileId) {
    auto found = data.find(fileId);
    if (found == data.end())
        Engine::Log::Error("Error! StorageFilesDataManager.Save() - file not loaded : fileId = '" + fileId + "'");
    else if (!StoragesManager::Instance().SaveFile(fileId, *found->second))
        Engine::Log::Error(
            "Error! StorageFilesDataManager.Save() - storage file save error : fileId = '" + fileId + "'");
}

void StorageFilesDataManager::Save(const FileDefinition& definition, const StorageData& object) {
    if (!definition || !object) return;
    Register(definition);
    data[definition->FileId()] = object;
    Save(definition->FileId());
}

void StorageFilesDataManager::SaveAll() {
    for (const auto& [fileId, object] : std::map(data)) // what is written may load others
        if (!StoragesManager::Instance().SaveFile(fileId, *object))
            Engine::Log::Error(
                "Error! StorageFilesDataManager.SaveAll() - storage file save error : fileId = '" + fileId + "'");
}

void StorageFilesDataManager::UnloadAndDeleteAllFiles() {
    data.clear();
    StoragesManager::Instance().DeleteAllFiles();
}

}
