#include "engine/device/Preferences.h"

#include <map>
#include <mutex>

#include "engine/core/JsonNode.h"
#include "engine/device/Application.h"
#include "engine/device/KeptFile.h"

namespace Engine::Preferences {

namespace {

struct Store {
    std::recursive_mutex lock;
    // Whole numbers, others and texts. What a later version may have added stays as it is.
    std::map<std::string, JsonNode, std::less<>> values;
    std::filesystem::path path; // empty until the first use
    bool isChanged = false;

    KeptFile File() const { return KeptFile(path, path.string() + ".previous"); }

    void Load() {
        auto wanted = Application::DataFolder() / "preferences.json";
        if (path == wanted) return;
        path = wanted;
        values.clear();
        isChanged = false;
        File().Read([&](const Bytes& content) {
            JsonNode read = JsonNode::Parse({reinterpret_cast<const char*>(content.data()), content.size()});
            for (auto& [key, value] : read.GetMembers()) values[key] = std::move(value);
        });
    }
};

// Never destroyed: the last save may come after every static.
Store& TheStore() {
    static Store& store = *new Store;
    return store;
}

template <class Use> auto With(Use use) {
    Store& store = TheStore();
    std::lock_guard guard(store.lock);
    store.Load();
    return use(store);
}

void Set(std::string_view key, JsonNode value) {
    With([&](Store& store) {
        auto place = store.values.find(key);
        if (place != store.values.end() && place->second == value) return;
        if (place == store.values.end())
            store.values.emplace(key, std::move(value));
        else
            place->second = std::move(value);
        store.isChanged = true;
    });
}

const JsonNode* Find(const Store& store, std::string_view key) {
    auto place = store.values.find(key);
    return place == store.values.end() ? nullptr : &place->second;
}

}

int GetInt(std::string_view key, int otherwise) {
    return With([&](Store& store) {
        const JsonNode* value = Find(store, key);
        bool isWhole = value && value->GetKind() == JsonNode::Kind::Integer && std::in_range<int>(value->Integer());
        return isWhole ? static_cast<int>(value->Integer()) : otherwise;
    });
}

float GetFloat(std::string_view key, float otherwise) {
    return With([&](Store& store) {
        const JsonNode* value = Find(store, key);
        return value && value->IsNumber() ? static_cast<float>(value->Number()) : otherwise;
    });
}

std::string GetText(std::string_view key, std::string_view otherwise) {
    return With([&](Store& store) {
        const JsonNode* value = Find(store, key);
        return value && value->IsText() ? value->Text() : std::string(otherwise);
    });
}

void SetInt(std::string_view key, int value) { Set(key, value); }
void SetFloat(std::string_view key, float value) { Set(key, value); }
void SetText(std::string_view key, std::string_view value) { Set(key, value); }

bool Has(std::string_view key) {
    return With([&](Store& store) { return store.values.find(key) != store.values.end(); });
}

void Delete(std::string_view key) {
    With([&](Store& store) {
        auto place = store.values.find(key);
        if (place == store.values.end()) return;
        store.values.erase(place);
        store.isChanged = true;
    });
}

void DeleteStarting(std::string_view start) {
    With([&](Store& store) {
        store.isChanged |=
            std::erase_if(store.values, [&](const auto& entry) { return entry.first.starts_with(start); }) > 0;
    });
}

void DeleteAll() {
    With([](Store& store) {
        store.isChanged |= !store.values.empty();
        store.values.clear();
    });
}

// Under the lock, so that nothing older is written later.
static bool Pack(Store& store) {
    if (!std::exchange(store.isChanged, false)) return false;
    std::string text = JsonNode(JsonNode::Members(store.values.begin(), store.values.end())).Write(true);
    store.File().Write({text.begin(), text.end()});
    return true;
}

bool Save() {
    KeptFile file = With([](Store& store) {
        Pack(store);
        return store.File();
    });
    return file.Finish();
}

void SaveInBackground() {
    With([](Store& store) {
        if (Pack(store)) store.File().FinishInBackground();
    });
}

KeptFile::Trouble CurrentTrouble() {
    return With([](Store& store) { return store.File().CurrentTrouble(); });
}

void Reload() {
    Store& store = TheStore();
    std::lock_guard guard(store.lock);
    store.path.clear();
}

}
