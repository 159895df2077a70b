#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "framework/container/Serializers.h"
#include "framework/container/storage/KeyValueStorage.h"

namespace Modules::Halvex {

class DataSource;

// An object that is kept from run to run: a described class with this among its bases.
class DataModel {
public:
    DataModel() = default;
    // The source belongs to the object, and not to what is in it.
    DataModel(const DataModel&) {}
    DataModel& operator=(const DataModel&) { return *this; }
    virtual ~DataModel() = default;
    virtual void OnAfterLoad() {}
    virtual void OnBeforeSave() {}
    // Saves through the source that has loaded it; false when there is none or the disk refuses.
    bool Save();
    // Saves, and the source lets go of this object; its next load makes a new one.
    virtual void Close();

protected:
    std::shared_ptr<DataSource> Source() const { return source.lock(); }

private:
    friend class DataSource;
    std::weak_ptr<DataSource> source;
    DESCRIBE(DataModel, ())
};

// Keeps one object. What fails while it is read or written is logged, and a fresh object takes the place of one that
// can't be read.
class DataSource : public std::enable_shared_from_this<DataSource> {
public:
    // Without an identifier the class's name is taken.
    DataSource(const Engine::Type& modelType, std::string identifier);
    virtual ~DataSource() = default;
    const std::string& Identifier() const { return identifier; }
    const Engine::Type& DataModelType() const { return modelType; }

    // The kept object; empty until it is loaded. Whoever holds it also holds this source.
    std::shared_ptr<DataModel> Model() const;
    template <class T> std::shared_ptr<T> Model() const { return std::dynamic_pointer_cast<T>(Model()); }
    bool IsLoaded() const { return model != nullptr; }
    virtual bool IsExists() const = 0;
    void Load();
    bool Save();
    void Close(bool save);
    virtual void Delete() = 0;

protected:
    virtual std::shared_ptr<DataModel> LoadDataModel() = 0;
    virtual bool SaveDataModel(const DataModel& data) = 0;
    std::shared_ptr<DataModel> Make(const std::function<void(void* object)>& read) const;

private:
    const Engine::Type& modelType;
    std::string identifier;
    std::shared_ptr<DataModel> model;
    bool isTold = false; // that it is being saved
};
using Serializer = std::shared_ptr<Serialization::ISerializer>;

ENUMERATION(StorageScope, Undefined, Roaming, Local, Cache)
enum class DataSourceBackupMode { Disabled, KeepPreviousCopy };
enum class DataSourceFileKind { Actual, Backup, Temp };

class IFileSystemStorage;

// Keeps the object in a file, below the scope's folder unless the path is absolute, and the one before it beside it.
class FileSystemDataSource : public DataSource {
public:
    FileSystemDataSource(const Engine::Type& modelType, std::string identifier, std::filesystem::path path,
        std::shared_ptr<IFileSystemStorage> storage, Serializer serializer, StorageScope scope,
        DataSourceBackupMode backupMode);

    // "Settings.dat", "Settings_bak.dat", "Settings_tmp.dat".
    std::filesystem::path GetAbsolutePath(DataSourceFileKind kind = DataSourceFileKind::Actual) const;
    bool IsExists() const override;
    void Delete() override;
    bool Exists(DataSourceFileKind kind) const;
    void Delete(DataSourceFileKind kind);
    // What one of the files holds, as an object of its own that this source doesn't keep.
    std::shared_ptr<DataModel> Peek(DataSourceFileKind kind) const;

protected:
    std::shared_ptr<DataModel> LoadDataModel() override;
    bool SaveDataModel(const DataModel& data) override;

private:
    std::filesystem::path PreviousPath() const;
    mutable std::filesystem::path path;
    std::shared_ptr<IFileSystemStorage> storage;
    Serializer serializer;
    mutable StorageScope scope;
    DataSourceBackupMode backupMode;
};

// Keeps the object as a text under a key.
class KeyValueDataSource : public DataSource {
public:
    KeyValueDataSource(const Engine::Type& modelType, std::string identifier, std::string key,
        std::shared_ptr<IKeyValueStorage> storage, Serializer serializer);
    bool IsExists() const override { return storage->ContainsKey(key); }
    void Delete() override { storage->Remove(key); }
    // What the text holds, as an object of its own that this source doesn't keep.
    std::shared_ptr<DataModel> Peek();

protected:
    std::shared_ptr<DataModel> LoadDataModel() override;
    bool SaveDataModel(const DataModel& data) override;

private:
    std::string key;
    std::shared_ptr<IKeyValueStorage> storage;
    Serializer serializer;
};

}
