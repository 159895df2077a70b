#include "framework/container/storage/DataSource.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"
#include "framework/container/storage/FileSystemStorage.h"

namespace Modules::Halvex {

DESCRIBED(DataModel)

// Runs the work; a failure is logged as the first text when the disk was to blame, else as the second one.
template <class Work> static bool Guarded(Work work, const std::string& storageFailed, const std::string& otherFailed) {
    try {
        work();
        return true;
    } catch (const Engine::InputOutputError&) {
        Engine::Log::Error(storageFailed + " See below for details.");
        Engine::Log::Exception(std::current_exception());
    } catch (...) {
        Engine::Log::Error(otherFailed + " See below for details.");
        Engine::Log::Exception(std::current_exception());
    }
    return false;
}

static void CheckGiven(bool isGiven, const char* name) {
    if (!isGiven) throw Engine::ArgumentNullError(name);
}

bool DataModel::Save() {
    auto bound = Source();
    return bound && bound->Save();
}
void DataModel::Close() {
    if (auto bound = Source()) bound->Close(true);
}

// The address of a model as its source's type sees it.
static const void* Seen(const DataModel& model, const Engine::Type& type) {
    Engine::Described whole(&model, type);
    if (auto seen = whole.type->Upcast(whole.address, type)) return *seen;
    throw Engine::InvalidCastError("The type of data '" + whole.type->FullName() +
        "' doesn't match expected type of data model '" + type.FullName() + "'");
}

DataSource::DataSource(const Engine::Type& modelType, std::string value)
    : modelType(modelType), identifier(std::move(value)) {
    if (identifier.empty()) identifier = modelType.Name();
}

std::shared_ptr<DataModel> DataSource::Make(const std::function<void(void* object)>& read) const {
    std::shared_ptr<void> object = modelType.Make();
    if (read) read(object.get());
    auto base = modelType.Upcast(object.get(), Engine::TypeOf<DataModel>());
    if (!base) throw Engine::InvalidCastError("'" + modelType.FullName() + "' is no data model.");
    return {object, static_cast<DataModel*>(*base)};
}

std::shared_ptr<DataModel> DataSource::Model() const {
    if (!model) return {};
    return {model.get(), [source = shared_from_this(), model = model](DataModel*) {}};
}

void DataSource::Load() {
    if (model) return;
    auto loaded = LoadDataModel();
    if (loaded)
        Seen(*loaded, modelType);
    else
        loaded = Make({});
    model = loaded; // whom its hook may ask for
    try {
        loaded->OnAfterLoad();
    } catch (...) {
        model = nullptr;
        throw;
    }
    loaded->source = weak_from_this();
}

bool DataSource::Save() {
    auto saved = model; // it may close this source before it is written
    if (!saved) return false;
    if (!std::exchange(isTold, true)) {
        try {
            saved->OnBeforeSave();
        } catch (...) {
            isTold = false;
            throw;
        }
        isTold = false;
    }
    return SaveDataModel(*saved);
}

void DataSource::Close(bool save) {
    if (save) Save();
    model = nullptr;
}

FileSystemDataSource::FileSystemDataSource(const Engine::Type& modelType, std::string identifier,
    std::filesystem::path path, std::shared_ptr<IFileSystemStorage> storage, Serializer serializer, StorageScope scope,
    DataSourceBackupMode backupMode)
    : DataSource(modelType, std::move(identifier)), path(std::move(path)), storage(std::move(storage)),
      serializer(std::move(serializer)), scope(this->path.is_absolute() ? StorageScope::Undefined : scope),
      backupMode(backupMode) {
    CheckGiven(!Engine::Text::Trim(this->path.string()).empty(), "path");
    CheckGiven(this->storage != nullptr, "storage");
    CheckGiven(this->serializer != nullptr, "serializer");
    if (this->scope != StorageScope::Undefined) Engine::Files::Inside({}, this->path.string());
}

std::filesystem::path FileSystemDataSource::GetAbsolutePath(DataSourceFileKind kind) const {
    // Worked out only once: a scope's folder may move, the file mustn't.
    if (scope != StorageScope::Undefined) {
        path = storage->GetRootPath(scope) / path;
        scope = StorageScope::Undefined;
    }
    if (kind == DataSourceFileKind::Actual || backupMode == DataSourceBackupMode::Disabled) return path;
    std::string ending = kind == DataSourceFileKind::Backup ? "_bak" : "_tmp";
    return path.parent_path() / (path.stem().string() + ending + path.extension().string());
}

bool FileSystemDataSource::Exists(DataSourceFileKind kind) const { return storage->FileExists(GetAbsolutePath(kind)); }
bool FileSystemDataSource::IsExists() const {
    return Exists(DataSourceFileKind::Actual) || Exists(DataSourceFileKind::Backup);
}

std::filesystem::path FileSystemDataSource::PreviousPath() const {
    return backupMode == DataSourceBackupMode::KeepPreviousCopy ? GetAbsolutePath(DataSourceFileKind::Backup) : "";
}

void FileSystemDataSource::Delete(DataSourceFileKind kind) { storage->DeleteFile(GetAbsolutePath(kind)); }
void FileSystemDataSource::Delete() { storage->DeleteKept(GetAbsolutePath(), PreviousPath()); }

std::shared_ptr<DataModel> FileSystemDataSource::Peek(DataSourceFileKind kind) const {
    auto file = GetAbsolutePath(kind);
    std::shared_ptr<DataModel> peeked;
    if (!Exists(kind)) return peeked;
    std::string name = " file '" + file.string() + "'.";
    auto read = [&](void* object) { serializer->FromBytes(DataModelType(), object, storage->ContentOf(file)); };
    if (Guarded([&] { peeked = Make(read); }, "Failed to load" + name, "Failed to deserialize object from" + name))
        peeked->OnAfterLoad();
    return peeked;
}

std::shared_ptr<DataModel> FileSystemDataSource::LoadDataModel() {
    std::shared_ptr<DataModel> loaded;
    storage->ReadKept(GetAbsolutePath(), PreviousPath(), [&](const Engine::Bytes& content) {
        loaded = Make([&](void* object) { serializer->FromBytes(DataModelType(), object, content); });
    });
    return loaded;
}

bool FileSystemDataSource::SaveDataModel(const DataModel& data) {
    std::string name = " file '" + GetAbsolutePath().string() + "'.";
    Engine::Bytes content;
    auto write = [&] {
        content = serializer->ToBytes(DataModelType(), Seen(data, DataModelType()));
        auto* folders = dynamic_cast<IHierarchicalFileSystemStorage*>(storage.get());
        if (folders && GetAbsolutePath().has_parent_path()) folders->CreateDirectory(GetAbsolutePath().parent_path());
    };
    return Guarded(write, "Failed to save" + name, "Failed to serialize object to" + name) &&
        storage->WriteKept(GetAbsolutePath(), PreviousPath(), content);
}

KeyValueDataSource::KeyValueDataSource(const Engine::Type& modelType, std::string identifier, std::string key,
    std::shared_ptr<IKeyValueStorage> storage, Serializer serializer)
    : DataSource(modelType, std::move(identifier)), key(std::move(key)), storage(std::move(storage)),
      serializer(std::move(serializer)) {
    CheckGiven(!Engine::Text::Trim(this->key).empty(), "key");
    CheckGiven(this->storage != nullptr, "storage");
    CheckGiven(this->serializer != nullptr, "serializer");
}

std::shared_ptr<DataModel> KeyValueDataSource::LoadDataModel() {
    std::shared_ptr<DataModel> loaded;
    std::string failure = "Failed to deserialize object from data by key '" + key + "'.";
    auto read = [&] {
        if (auto text = storage->TryGetValue(key))
            loaded = Make([&](void* object) { serializer->FromText(DataModelType(), object, *text); });
    };
    Guarded(read, failure, failure);
    return loaded;
}

std::shared_ptr<DataModel> KeyValueDataSource::Peek() {
    auto peeked = LoadDataModel();
    if (peeked) peeked->OnAfterLoad();
    return peeked;
}

bool KeyValueDataSource::SaveDataModel(const DataModel& data) {
    std::string failure = "Failed to serialize object for key '" + key + "'.";
    auto write = [&] {
        storage->SetValue(key, serializer->ToText(DataModelType(), Seen(data, DataModelType())));
        storage->Save();
    };
    return Guarded(write, failure, failure);
}

}
