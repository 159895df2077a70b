#include "game/player/StorageManager.h"

#include "engine/core/Binary.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/KeptFile.h"

namespace GameFramework::Core {

using namespace Engine;

DESCRIBED(StorageManager::Slot)

std::string StorageManager::GetStorageFilePath() { return (Application::DataFolder() / "Storage.sav").string(); }
static KeptFile File() {
    std::string path = StorageManager::GetStorageFilePath();
    return KeptFile(path, path + ".previous");
}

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

// Files of the first version started with their checksum.
static std::span<const std::uint8_t> WithoutOldSum(const Bytes& bytes) {
    constexpr std::size_t size = 20;
    std::span all(bytes);
    if (bytes.size() < size || !std::ranges::equal(Digest::Sha1Bytes(all.subspan(size)), all.first(size))) return all;
    return all.subspan(size);
}

void StorageManager::Load() {
    std::lock_guard guard(lock);
    loaded = true;
    storage.clear();
    File().Read([&](const Bytes& bytes) {
        for (auto& [typeName, values] : Binary::Read<Storage>(WithoutOldSum(bytes)))
            for (auto& [id, slot] : values) storage[typeName][id] = std::move(slot);
    });
}

void StorageManager::LoadOnce() {
    if (!loaded) Load();
}

// Under the lock, so that nothing older is written later.
void StorageManager::Pack(bool isThorough) {
    std::lock_guard guard(lock);
    LoadOnce();
    Storage changes;
    for (auto& [typeName, values] : storage)
        for (auto& [id, slot] : values) {
            if (!slot.value || !(isThorough || slot.mayHaveChanged)) continue;
            slot.mayHaveChanged = slot.value.use_count() > 1; // from now on
            Bytes packed = Binary::Write(*slot.whole.type, slot.whole.address);
            if (packed == slot.packed) continue;
            changes[typeName][id].packed = packed;
            slot.packed = std::move(packed);
        }
    bool isAdded = !std::exchange(hasErased, false) && File().Add(changes.empty() ? Bytes() : Binary::Write(changes));
    if (!isAdded) File().Write(Binary::Write(storage));
}

bool StorageManager::Save() {
    Pack(true);
    return File().Finish();
}

void StorageManager::SaveInBackground() {
    Pack(false);
    File().FinishInBackground();
}

void StorageManager::DeleteData() { File().Delete(); }
KeptFile::Trouble StorageManager::CurrentTrouble() { return File().CurrentTrouble(); }

// All values of a type. Lists share one full name, whatever they hold, and so do other class templates. What an earlier
// version has kept by that name belongs to the first who asks for it.
StorageManager::Slots& StorageManager::SlotsOf(const Type& type, std::int32_t id) {
    Slots& shared = storage[type.FullName()];
    if (type.FullName().find('`') == std::string::npos) return shared;
    Slots& own = storage[type.FullName() + " " + type.Index().name()];
    if (!own.contains(id))
        if (auto slot = shared.extract(id)) {
            own.insert(std::move(slot));
            hasErased = true;
        }
    return own;
}

std::shared_ptr<void> StorageManager::Find(const Type& type, std::int32_t id) {
    std::lock_guard guard(lock);
    LoadOnce();
    Slots& slots = SlotsOf(type, id);
    auto found = slots.find(id);
    if (found == slots.end()) return {};
    Slot& slot = found->second;
    slot.mayHaveChanged = true;
    if (slot.value) return slot.value;
    try {
        const Type* own = Binary::TypeIn(slot.packed);
        if (!own || !own->IsAssignableTo(type)) own = &type;
        auto value = own->Make();
        Binary::Read(*own, value.get(), slot.packed);
        slot.whole = {*own, value.get()};
        slot.value = {value, *own->Upcast(value.get(), type)};
    } catch (...) {
        Log::Exception(std::current_exception(), "saved " + type.Name());
    }
    return slot.value;
}

void StorageManager::Put(const Type& type, std::int32_t id, Slot slot) {
    std::lock_guard guard(lock);
    LoadOnce();
    Slots& slots = SlotsOf(type, id);
    if (!slot.value) {
        hasErased |= slots.erase(id) > 0;
        return;
    }
    slot.packed = std::move(slots[id].packed);
    slots[id] = std::move(slot);
}

}
