#pragma once

#include <functional>

#include "engine/core/Errors.h"
#include "framework/foundation/StoragesManager.h"

namespace Halvex {

// The loaded objects of all storages. They are saved together whenever the program goes to the background or ends.
class StorageFilesDataManager {
public:
    static StorageFilesDataManager& Instance();

    bool IsDataLoaded(const std::string& fileId) const { return data.contains(fileId); }
    // Loads a file's object, or takes the default one when nothing is stored. False when nothing has changed: an object
    // that is loaded already stays, unless `force` replaces it.
    bool LoadData(
        const FileDefinition& definition, const std::function<StorageData()>& getDefaultData, bool force = false);
    bool LoadData(const std::string& fileId, const std::function<StorageData()>& getDefaultData, bool force = false);
    StorageData GetData(const std::string& fileId) const;
    template <class T> std::shared_ptr<T> GetData(const std::string& fileId) const {
        return std::dynamic_pointer_cast<T>(GetData(fileId));
    }
    // Forgets a loaded object without saving it. Whoever holds it can still save it by his own Save.
    bool UnloadData(const std::string& fileId) { return data.erase(fileId) > 0; }
    void Save(const std::string& fileId);
    // Saves an object that somebody holds, also when its file was unloaded or loaded anew since. Nothing happens to one
    // that no file has brought.
    void Save(const FileDefinition& definition, const StorageData& object);
    void SaveAll();
    void UnloadAndDeleteAllFiles();

private:
    StorageFilesDataManager();
    std::map<std::string, StorageData> data;
};

namespace StorageFileUtils {

inline constexpr const char* DefaultVersion = "default";
template <class T> std::string GenerateDefaultFileId() { return Engine::TypeOf<T>().Name() + "_FileId"; }
// A file of the program's own folder, with its previous copy.
template <class T>
FileDefinition GenerateDefaultFileDefinition(const std::string& fileId = GenerateDefaultFileId<T>()) {
    return std::make_shared<PlatformFileSystemStorageFileDefinition>(
        fileId, Engine::TypeOf<T>(), FileSystemStorageScope::Native, BackupMode::KeepPreviousCopy);
}

}

// A stored object that exists once and loads itself: class Diary : public StorageFileSingleton<Diary>.
template <class T> class StorageFileSingleton : public IStorageFileData {
public:
    static T& Instance() {
        if (!instance) {
            auto fresh = std::make_shared<T>();
            FileDefinition definition = static_cast<StorageFileSingleton&>(*fresh).GetFileDefinition();
            if (!definition) definition = StorageFileUtils::GenerateDefaultFileDefinition<T>();
            auto& manager = StorageFilesDataManager::Instance();
            manager.LoadData(definition, [&] {
                fresh->ResetToDefault();
                return fresh;
            });
            instance = manager.GetData<T>(definition->FileId());
            if (!instance)
                throw Engine::InvalidCastError("The file '" + definition->FileId() + "' holds another object.");
            instance->fileDefinition = definition;
            try {
                static_cast<StorageFileSingleton&>(*instance).OnAfterLoad();
            } catch (...) {
                instance = nullptr;
                throw;
            }
        }
        return *instance;
    }
    void Save() { StorageFilesDataManager::Instance().Save(fileDefinition, instance); }
    const std::string& StorageFileVersion() const { return storageFileVersion; }

protected:
    virtual FileDefinition GetFileDefinition() { return {}; }
    virtual void OnAfterLoad() {}
    // Written into every file and never read from one; a class whose form has changed sets its own.
    std::string storageFileVersion = StorageFileUtils::DefaultVersion;

private:
    static inline std::shared_ptr<T> instance;
    FileDefinition fileDefinition;
    DESCRIBE_GENERIC(StorageFileSingleton, IStorageFileData,
        Engine::Named(storageFileVersion, "storageFileVersion", Engine::ReadOnly))
};

// Holds a stored object. All who name the same file share one.
template <class TData> class StorageFileWrapper {
public:
    explicit StorageFileWrapper(FileDefinition definition = {}, std::shared_ptr<TData> defaultData = {})
        : fileDefinition(std::move(definition)) {
        if (!fileDefinition) fileDefinition = StorageFileUtils::GenerateDefaultFileDefinition<TData>();
        auto& manager = StorageFilesDataManager::Instance();
        manager.LoadData(fileDefinition, [&]() -> StorageData {
            if (!defaultData) {
                defaultData = std::make_shared<TData>();
                defaultData->ResetToDefault();
            }
            return defaultData;
        });
        Data = manager.GetData<TData>(fileDefinition->FileId());
    }
    explicit StorageFileWrapper(const std::string& fileId, std::shared_ptr<TData> defaultData = {})
        : StorageFileWrapper(StorageFileUtils::GenerateDefaultFileDefinition<TData>(fileId), std::move(defaultData)) {}

    void Save() { StorageFilesDataManager::Instance().Save(fileDefinition, Data); }
    std::shared_ptr<TData> Data;

private:
    FileDefinition fileDefinition;
};

}
