#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/core/Encoding.h"
#include "engine/core/Type.h"

namespace Engine {
enum class FileTrouble;
}

namespace GameFramework::Core {

// An object that exists once, made when it is first asked for. For the main thread.
template <class T> class Singleton {
public:
    static T& Instance() {
        static T instance;
        return instance;
    }
};

// The game's saved records: described values by type and number, all in one file. Records are shared, so a change to
// one is in the store at once and reaches the disk with the next save. Safe from any thread.
class StorageManager : public Singleton<StorageManager> {
public:
    // A record, or null when there is none; of plain types the value itself, or its default.
    template <class T> auto LoadValue(std::int32_t id) {
        auto value = std::static_pointer_cast<T>(Find(Engine::TypeOf<T>(), id));
        if constexpr (std::is_class_v<T>)
            return value;
        else
            return value ? *value : T{};
    }
    template <class T> void AddValue(std::shared_ptr<T> data, std::int32_t id) {
        Engine::Described whole(data.get());
        Put(Engine::TypeOf<T>(), id, {{}, std::move(data), whole});
    }

    // False when the disk refuses; the file on the disk stays whole, and this is saved as soon as the disk takes it.
    bool Save();
    // The same without waiting for the disk, for what happens often. It looks only at records that somebody holds or
    // has asked for since the last time; a change behind a bare reference waits for the next Save.
    void SaveInBackground();
    // Reads the file again, or the one before it when it is damaged.
    void Load();
    // Values in memory stay and are written again by the next save.
    static void DeleteData();
    static std::string GetStorageFilePath();
    static Engine::FileTrouble CurrentTrouble();

    // The number that a name stands for in the store, the same on every device.
    static std::int32_t HashOf(std::string_view name);

private:
    // Values are unpacked when somebody asks for them; what this version doesn't know is kept as it is.
    struct Slot {
        Engine::Bytes packed;
        std::shared_ptr<void> value; // as the type by which it is asked for
        Engine::Described whole;     // as its own class, which may be derived from that
        bool mayHaveChanged = true;  // since it was packed
        DESCRIBE(Slot, (), packed)
    };
    using Slots = std::map<std::int32_t, Slot>;
    using Storage = std::map<std::string, Slots>;

    std::shared_ptr<void> Find(const Engine::Type& type, std::int32_t id);
    void Put(const Engine::Type& type, std::int32_t id, Slot slot);
    Slots& SlotsOf(const Engine::Type& type, std::int32_t id);
    void LoadOnce();
    void Pack(bool isThorough);

    std::recursive_mutex lock;
    Storage storage;
    bool loaded = false, hasErased = false; // what has gone can't be told by an addition
};

}
