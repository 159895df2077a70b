#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Type.h"
#include "framework/container/Serializers.h"
#include "framework/container/storage/FileSystemStorage.h"
#include "framework/container/storage/KeyValueStorage.h"

namespace Halvex {

// An object that is kept from run to run. Its class is described, this interface among its bases.
class IStorageFileData : public Engine::Interface {
public:
    // Fills it with what it holds at first.
    virtual void ResetToDefault() = 0;
};
using StorageData = std::shared_ptr<IStorageFileData>;

// Says where one object is kept, and what it is.
class IStorageFileDefinition : public Engine::Interface {
public:
    virtual const std::string& FileId() const = 0;
    virtual std::string StorageId() const = 0;
};
using FileDefinition = std::shared_ptr<IStorageFileDefinition>;

enum class FileSystemStorageScope { None, Internal, External, Native };
enum class BackupMode { Disabled, KeepPreviousCopy };
enum class FileReplicaType { Current, Backup, Temp };

struct PlatformFileSystemStorageFileDefinition : IStorageFileDefinition {
    // Throws ArgumentError for a path that leads out of the scope's folder.
    PlatformFileSystemStorageFileDefinition(
        std::string path, const Engine::Type& dataType, FileSystemStorageScope scope, BackupMode backupMode);
    const std::string& FileId() const override { return Path; }
    std::string StorageId() const override { return "PlatformFileSystem_StorageId"; }
    std::string Path;
    FileSystemStorageScope Scope;
    ::Halvex::BackupMode BackupMode;
    const Engine::Type& DataType;
};

struct KeyStorageFileDefinition : IStorageFileDefinition {
    KeyStorageFileDefinition(std::string key, const Engine::Type& dataType);
    const std::string& FileId() const override { return Key; }
    std::string Key;
    const Engine::Type& DataType;
};
struct PreferencesStorageFileDefinition : KeyStorageFileDefinition {
    using KeyStorageFileDefinition::KeyStorageFileDefinition;
    std::string StorageId() const override { return "Preferences_StorageId"; }
};
struct InMemoryKeyValueStorageFileDefinition : KeyStorageFileDefinition {
    using KeyStorageFileDefinition::KeyStorageFileDefinition;
    std::string StorageId() const override { return "InMemoryKeyValue_StorageId"; }
};

// Keeps objects. What fails is logged and answered with false or nothing.
class IStorage : public Engine::Interface {
public:
    virtual std::string Id() const = 0;
    virtual bool Exists(const IStorageFileDefinition& definition) = 0;
    virtual StorageData Load(const IStorageFileDefinition& definition) = 0;
    virtual bool Save(const IStorageFileDefinition& definition, const IStorageFileData& object) = 0;
    virtual bool Delete(const IStorageFileDefinition& definition) = 0;
};

using Modules::Halvex::IFileSystemDataProvider;
using CommonFileSystemDataProvider = Modules::Halvex::CommonFileSystemStorage;
using IKeyValueDataProvider = Modules::Halvex::IKeyValueStorage;
using Modules::Halvex::Serialization::ISerializer;

// Keeps objects in files below the foundation's folders, as BSON documents, and the one before each beside it. A
// derived class says otherwise.
class PlatformFileSystemStorage : public IStorage {
public:
    using Definition = PlatformFileSystemStorageFileDefinition;
    explicit PlatformFileSystemStorage(
        std::shared_ptr<IFileSystemDataProvider> provider = std::make_shared<CommonFileSystemDataProvider>())
        : provider(std::move(provider)) {}
    std::string Id() const override { return "PlatformFileSystem_StorageId"; }
    bool Exists(const IStorageFileDefinition& definition) override;
    StorageData Load(const IStorageFileDefinition& definition) override;
    bool Save(const IStorageFileDefinition& definition, const IStorageFileData& object) override;
    bool Delete(const IStorageFileDefinition& definition) override;

    // "data" becomes data.bson, data_bak.bson and data_tmp.bson. Folders on the way must exist.
    virtual std::string GetPath(const Definition& definition) const;
    std::string GetPath(const Definition& definition, FileReplicaType replica) const;
    bool Exists(const Definition& definition, FileReplicaType replica);
    StorageData Load(const Definition& definition, FileReplicaType replica);
    void Delete(const Definition& definition, FileReplicaType replica);

protected:
    virtual const ISerializer& GetSerializer() const;

private:
    const Definition* Resolve(const IStorageFileDefinition& definition) const;
    std::string PreviousPath(const Definition& definition) const;
    StorageData Read(const Definition& definition, const Engine::Bytes& content) const;
    std::shared_ptr<IFileSystemDataProvider> provider;
};

// Keeps objects as JSON texts under keys.
class CommonKeyValueStorage : public IStorage {
public:
    bool Exists(const IStorageFileDefinition& definition) override;
    StorageData Load(const IStorageFileDefinition& definition) override;
    bool Save(const IStorageFileDefinition& definition, const IStorageFileData& object) override;
    bool Delete(const IStorageFileDefinition& definition) override;

protected:
    explicit CommonKeyValueStorage(std::unique_ptr<IKeyValueDataProvider> provider) : provider(std::move(provider)) {}
    virtual const ISerializer& GetSerializer() const;

private:
    const KeyStorageFileDefinition* Resolve(const IStorageFileDefinition& definition) const;
    std::unique_ptr<IKeyValueDataProvider> provider;
};

// Keeps objects in the preferences; they reach the disk at the preferences' next save.
class PreferencesStorage : public CommonKeyValueStorage {
public:
    PreferencesStorage();
    std::string Id() const override { return "Preferences_StorageId"; }
};

// Keeps objects in memory, as long as this storage lives.
class InMemoryKeyValueStorage : public CommonKeyValueStorage {
public:
    InMemoryKeyValueStorage();
    std::string Id() const override { return "InMemoryKeyValue_StorageId"; }
};

}
