#include "game/player/StorageManager.h"

#include "engine/core/Binary.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Workers.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"

namespace GameFramework::Core {

using namespace Engine;

DESCRIBED(StorageManager::Slot)

// The digest that the file starts with tells a whole file from one that was cut or overwritten.
static constexpr std::size_t DigestSize = 20;

std::string StorageManager::GetStorageFilePath() { return (Application::DataFolder() / "Storage.sav").string(); }
static std::string PreviousPath() { return StorageManager::GetStorageFilePath() + ".previous"; }

std::int32_t StorageManager::HashOf(std::string_view name) {
    std::uint32_t even = 5381, odd = 5381;
    std::u16string units = Text::ToUtf16(name);
    for (std::size_t i = 0; i < units.size() && units[i]; i += 2) {
        even = (even * 33) ^ units[i];
        if (i + 1 == units.size() || !units[i + 1]) break;
        odd = (odd * 33) ^ units[i + 1];
    }
    return static_cast<std::int32_t>(even + odd * 1566083941u);
}

bool StorageManager::TryRead(const std::string& file) {
    try {
        Bytes bytes = Files::Read(file);
        auto content = std::span(bytes).subspan(std::min(bytes.size(), DigestSize));
        if (bytes.size() < DigestSize ||
            !std::ranges::equal(Digest::Sha1Bytes(content), std::span(bytes).first(DigestSize)))
            throw FormatError("The file is damaged.");
        storage = Binary::Read<Storage>(content);
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), file);
        return false;
    }
}

void StorageManager::Load() {
    std::lock_guard guard(lock);
    loaded = true;
    storage.clear();
    std::string file = GetStorageFilePath();
    if (Files::Exists(file)) {
        if (TryRead(file)) return;
        storage.clear();
        try {
            Files::Replace(file, file + ".damaged");
            Log::Warning("The saved pictures could not be read; the file was set aside as 'Storage.sav.damaged'.");
        } catch (...) {
            Log::Exception(std::current_exception(), "The saved pictures could not be read");
        }
    }
    if (Files::Exists(PreviousPath()) && !TryRead(PreviousPath())) storage.clear();
}

void StorageManager::LoadOnce() {
    if (!loaded) Load();
}

Engine::Bytes StorageManager::Pack(int& version) {
    std::lock_guard guard(lock);
    LoadOnce();
    for (auto& [typeName, values] : storage)
        for (auto& [id, slot] : values)
            if (slot.value) slot.packed = Binary::Write(*Type::Find(typeName), slot.value.get());
    Bytes content = Binary::Write(storage), bytes = Digest::Sha1Bytes(content);
    bytes.insert(bytes.end(), content.begin(), content.end());
    version = ++packedVersion;
    return bytes;
}

// What was packed earlier never takes the place of something newer.
bool StorageManager::Write(const Bytes& bytes, int version) {
    std::lock_guard guard(fileLock);
    if (version < writtenVersion) return true;
    writtenVersion = version;
    std::string file = GetStorageFilePath();
    try {
        if (Files::Exists(file)) Files::Replace(file, PreviousPath());
        Files::WriteSafely(file, bytes);
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), "The pictures aren't saved");
        return false;
    }
}

bool StorageManager::Save() {
    int version;
    Bytes bytes = Pack(version);
    return Write(bytes, version);
}

void StorageManager::SaveInBackground() {
    int version;
    Bytes bytes = Pack(version);
    Engine::Workers::Post([this, version, bytes = std::move(bytes)] { Write(bytes, version); });
}

void StorageManager::DeleteData() {
    Files::Delete(GetStorageFilePath());
    Files::Delete(PreviousPath());
}

std::shared_ptr<void> StorageManager::Find(const Type& type, std::int32_t id) {
    std::lock_guard guard(lock);
    LoadOnce();
    auto values = storage.find(type.FullName());
    if (values == storage.end()) return {};
    auto found = values->second.find(id);
    if (found == values->second.end()) return {};
    Slot& slot = found->second;
    if (slot.value) return slot.value;
    try {
        auto value = type.Make();
        Binary::Read(type, value.get(), slot.packed);
        slot.value = value;
    } catch (...) {
        Log::Exception(std::current_exception(), "saved " + type.Name());
    }
    return slot.value;
}

void StorageManager::Put(const Type& type, std::int32_t id, std::shared_ptr<void> value) {
    std::lock_guard guard(lock);
    LoadOnce();
    if (value)
        storage[type.FullName()][id].value = std::move(value);
    else
        storage[type.FullName()].erase(id);
}

}
