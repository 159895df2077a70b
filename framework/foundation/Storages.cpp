#include "framework/foundation/Storages.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/Preferences.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HostData.h"

namespace Halvex {

// These write colours like any other record, without the special form of the container's serializers.
static const Modules::Halvex::Serialization::LibraryBsonSerializer bson{
    Engine::JsonOptions{.converters = {HalvexHostData::SegmentsConverter()}}};
static const Modules::Halvex::Serialization::LibraryJsonSerializer json{Engine::JsonOptions()};

static std::string Checked(std::string value, const std::string& name) {
    if (value.empty()) throw Engine::ArgumentNullError("Argument '" + name + "' cannot be null or empty", name);
    return value;
}

static void LogFailure(const std::string& text) {
    Engine::Log::Error(text);
    Engine::Log::Exception(std::current_exception());
}

static void LogUnsupported(const IStorageFileDefinition& definition) {
    const Engine::Type* type = Engine::Type::Of(typeid(definition));
    Engine::Log::Error("Unsupported file definition type: " + (type ? type->FullName() : definition.StorageId()));
}

// An object as the serializers take it: by its own class, which may be another than its definition names.
static Engine::Described AsItIs(const IStorageFileData& object, const Engine::Type& expected) {
    Engine::Described described(&object, expected);
    if (!described.isWhole)
        throw Engine::InvalidCastError(
            "The object to store is no " + expected.Name() + ", and its own class isn't described.");
    return described;
}

template <class Read> static StorageData Make(const Engine::Type& type, Read read) {
    std::shared_ptr<void> object = type.Make();
    read(object.get());
    auto data = type.Upcast(object.get(), Engine::TypeOf<IStorageFileData>());
    if (!data) throw Engine::InvalidCastError("'" + type.FullName() + "' is no storage data.");
    return StorageData(object, static_cast<IStorageFileData*>(*data));
}

PlatformFileSystemStorageFileDefinition::PlatformFileSystemStorageFileDefinition(
    std::string path, const Engine::Type& dataType, FileSystemStorageScope scope, Halvex::BackupMode backupMode)
    : Path(Checked(std::move(path), "path")), Scope(scope), BackupMode(backupMode), DataType(dataType) {
    if (scope == FileSystemStorageScope::None)
        Engine::Log::Warning(
            "A scope is not specified for the file '" + Path + "'. You have to specify it for multi-platform support.");
    else
        Engine::Files::Inside({}, Path);
}

KeyStorageFileDefinition::KeyStorageFileDefinition(std::string key, const Engine::Type& dataType)
    : Key(Checked(std::move(key), "key")), DataType(dataType) {}

const ISerializer& PlatformFileSystemStorage::GetSerializer() const { return bson; }

std::string PlatformFileSystemStorage::GetPath(const Definition& definition) const {
    std::filesystem::path path = definition.Path;
    if (definition.Scope == FileSystemStorageScope::External)
        path = std::filesystem::path(HalvexFoundation::ExternalStoragePath()) / path;
    else if (definition.Scope != FileSystemStorageScope::None)
        path = std::filesystem::path(HalvexFoundation::InternalStoragePath()) / path;
    return path.replace_extension("bson");
}
std::string PlatformFileSystemStorage::GetPath(const Definition& definition, FileReplicaType replica) const {
    std::filesystem::path path = GetPath(definition);
    if (replica == FileReplicaType::Current) return path;
    std::string ending = replica == FileReplicaType::Backup ? "_bak" : "_tmp";
    return path.replace_filename(path.stem().string() + ending + path.extension().string());
}

std::string PlatformFileSystemStorage::PreviousPath(const Definition& definition) const {
    return definition.BackupMode == BackupMode::KeepPreviousCopy ? GetPath(definition, FileReplicaType::Backup) : "";
}

const PlatformFileSystemStorageFileDefinition* PlatformFileSystemStorage::Resolve(
    const IStorageFileDefinition& definition) const {
    auto* own = dynamic_cast<const Definition*>(&definition);
    if (!own) LogUnsupported(definition);
    return provider ? own : nullptr;
}

bool PlatformFileSystemStorage::Exists(const IStorageFileDefinition& definition) {
    auto* own = Resolve(definition);
    if (!own) return false;
    return Exists(*own, FileReplicaType::Current) ||
        (own->BackupMode == BackupMode::KeepPreviousCopy && Exists(*own, FileReplicaType::Backup));
}
bool PlatformFileSystemStorage::Exists(const Definition& definition, FileReplicaType replica) {
    return provider->FileExists(GetPath(definition, replica));
}

bool PlatformFileSystemStorage::Delete(const IStorageFileDefinition& definition) {
    auto* own = Resolve(definition);
    if (own) provider->DeleteKept(GetPath(*own), PreviousPath(*own));
    return own;
}
void PlatformFileSystemStorage::Delete(const Definition& definition, FileReplicaType replica) {
    provider->DeleteFile(GetPath(definition, replica));
}

StorageData PlatformFileSystemStorage::Read(const Definition& definition, const Engine::Bytes& content) const {
    return Make(
        definition.DataType, [&](void* object) { GetSerializer().FromBytes(definition.DataType, object, content); });
}

StorageData PlatformFileSystemStorage::Load(const Definition& definition, FileReplicaType replica) {
    std::string path = GetPath(definition, replica);
    if (!provider->FileExists(path)) return {};
    try {
        return Read(definition, provider->ContentOf(path));
    } catch (const Engine::InputOutputError&) {
        LogFailure("Failed to load file " + path);
    } catch (...) {
        LogFailure("Failed to deserialize object from file " + path);
    }
    return {};
}

StorageData PlatformFileSystemStorage::Load(const IStorageFileDefinition& definition) {
    auto* own = Resolve(definition);
    StorageData data;
    if (own)
        provider->ReadKept(
            GetPath(*own), PreviousPath(*own), [&](const Engine::Bytes& content) { data = Read(*own, content); });
    return data;
}

bool PlatformFileSystemStorage::Save(const IStorageFileDefinition& definition, const IStorageFileData& object) {
    auto* own = Resolve(definition);
    if (!own) return false;
    Engine::Bytes content;
    try {
        Engine::Described described = AsItIs(object, own->DataType);
        content = GetSerializer().ToBytes(*described.type, described.address);
    } catch (...) {
        LogFailure("Failed to serialize object to file " + GetPath(*own));
        return false;
    }
    return provider->WriteKept(GetPath(*own), PreviousPath(*own), content);
}

const ISerializer& CommonKeyValueStorage::GetSerializer() const { return json; }

const KeyStorageFileDefinition* CommonKeyValueStorage::Resolve(const IStorageFileDefinition& definition) const {
    auto* own = definition.StorageId() == Id() ? dynamic_cast<const KeyStorageFileDefinition*>(&definition) : nullptr;
    if (!own) LogUnsupported(definition);
    return own;
}

bool CommonKeyValueStorage::Exists(const IStorageFileDefinition& definition) {
    auto* own = Resolve(definition);
    return own && provider->ContainsKey(own->Key);
}
bool CommonKeyValueStorage::Delete(const IStorageFileDefinition& definition) {
    auto* own = Resolve(definition);
    return own && provider->Remove(own->Key);
}

StorageData CommonKeyValueStorage::Load(const IStorageFileDefinition& definition) {
    auto* own = Resolve(definition);
    if (!own) return {};
    try {
        auto text = provider->TryGetValue(own->Key);
        if (!text) {
            Engine::Log::Error("Failed to get data by key " + own->Key);
            return {};
        }
        if (text->empty()) return {};
        return Make(own->DataType, [&](void* object) { GetSerializer().FromText(own->DataType, object, *text); });
    } catch (...) {
        LogFailure("Failed to deserialize object from data by key " + own->Key);
        return {};
    }
}

bool CommonKeyValueStorage::Save(const IStorageFileDefinition& definition, const IStorageFileData& object) {
    auto* own = Resolve(definition);
    if (!own) return false;
    try {
        Engine::Described described = AsItIs(object, own->DataType);
        provider->SetValue(own->Key, GetSerializer().ToText(*described.type, described.address));
        return true;
    } catch (...) {
        LogFailure("Failed to serialize object. Storage key = " + own->Key);
        return false;
    }
}

namespace {

// A missing text is an empty one here, as everywhere in the preferences.
class PreferencesDataProvider : public Modules::Halvex::PreferencesStorage {
    std::optional<std::string> TryGetValue(const std::string& key) const override {
        return Engine::Preferences::GetText(key);
    }
};

}

PreferencesStorage::PreferencesStorage() : CommonKeyValueStorage(std::make_unique<PreferencesDataProvider>()) {}
InMemoryKeyValueStorage::InMemoryKeyValueStorage()
    : CommonKeyValueStorage(std::make_unique<Modules::Halvex::InMemoryKeyValueStorage>()) {}

}
