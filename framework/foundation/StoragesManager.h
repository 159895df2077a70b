#pragma once

#include "engine/core/Errors.h"
#include "framework/foundation/Storages.h"

namespace Halvex {

// Knows all storages and what they keep. What is asked of a missing one is logged and answered with false or nothing.
class StoragesManager {
public:
    using Storage = std::shared_ptr<IStorage>;
    // The one manager; it knows the storages for files, preferences and memory already.
    static StoragesManager& Instance();

    // An id that is taken is refused, unless `force` replaces what has it.
    bool RegisterStorage(const Storage& storage, bool force = false);
    bool RegisterFileDefinition(const FileDefinition& definition, bool force = false);
    bool IsFileRegistered(const std::string& fileId) const { return definitions.contains(fileId); }

    // The definition needn't be registered; a file id must.
    bool SaveFile(const IStorageFileDefinition& definition, const IStorageFileData& object);
    StorageData LoadFile(const IStorageFileDefinition& definition);
    bool DeleteFile(const IStorageFileDefinition& definition);
    bool FileExists(const IStorageFileDefinition& definition);
    bool SaveFile(const std::string& fileId, const IStorageFileData& object);
    StorageData LoadFile(const std::string& fileId);
    bool DeleteFile(const std::string& fileId);
    bool FileExists(const std::string& fileId);
    // The same as a T; throws when another kind of object is kept there.
    template <class T, class File> std::shared_ptr<T> LoadFile(const File& file) {
        StorageData loaded = LoadFile(file);
        auto typed = std::dynamic_pointer_cast<T>(loaded);
        if (loaded && !typed)
            throw Engine::InvalidCastError("The loaded file is no " + Engine::TypeOf<T>().Name() + ".");
        return typed;
    }
    // Forgets the definitions too; the storages stay.
    void DeleteAllFiles();

private:
    StoragesManager();
    IStorage* StorageOf(const IStorageFileDefinition& definition, const char* task) const;
    const IStorageFileDefinition* DefinitionOf(const std::string& fileId, const char* task) const;
    std::map<std::string, Storage> storages;
    std::map<std::string, FileDefinition> definitions;
};

}
