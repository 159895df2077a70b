#include "engine/device/Preferences.h"

#include <map>
#include <mutex>
#include <variant>

#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"

namespace Engine::Preferences {

namespace {

using Value = std::variant<int, float, std::string>;

struct Store {
    std::recursive_mutex lock;
    std::map<std::string, Value, std::less<>> values;
    std::filesystem::path file; // empty until the first use
    bool isChanged = false;

    void Load() {
        auto wanted = Application::DataFolder() / "preferences.json";
        if (file == wanted) return;
        file = wanted;
        values.clear();
        isChanged = false;
        if (!Files::Exists(file)) return;
        try {
            JsonNode content = JsonNode::Parse(Files::ReadText(file));
            for (const auto& [key, node] : content.GetMembers()) {
                if (node.IsText())
                    values[key] = node.Text();
                else if (node.GetKind() == JsonNode::Kind::Integer)
                    values[key] = static_cast<int>(node.Integer());
                else
                    values[key] = static_cast<float>(node.Number());
            }
        } catch (...) {
            Log::Exception(std::current_exception(), "The preferences can't be read; they are set aside");
            auto aside = file;
            aside += ".damaged";
            std::error_code error;
            std::filesystem::rename(file, aside, error);
        }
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

void Set(std::string_view key, Value value) {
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

template <class T> const T* Find(const Store& store, std::string_view key) {
    auto place = store.values.find(key);
    return place == store.values.end() ? nullptr : std::get_if<T>(&place->second);
}

}

int GetInt(std::string_view key, int otherwise) {
    return With([&](Store& store) {
        const int* value = Find<int>(store, key);
        return value ? *value : otherwise;
    });
}

float GetFloat(std::string_view key, float otherwise) {
    return With([&](Store& store) {
        if (const float* value = Find<float>(store, key)) return *value;
        const int* whole = Find<int>(store, key);
        return whole ? static_cast<float>(*whole) : otherwise;
    });
}

std::string GetText(std::string_view key, std::string_view otherwise) {
    return With([&](Store& store) {
        const std::string* value = Find<std::string>(store, key);
        return value ? *value : std::string(otherwise);
    });
}

void SetInt(std::string_view key, int value) { Set(key, value); }
void SetFloat(std::string_view key, float value) { Set(key, value); }
void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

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

bool Save() {
    return With([](Store& store) {
        if (!store.isChanged) return true;
        JsonNode::Members members;
        for (const auto& [key, value] : store.values)
            std::visit([&, &key = key](const auto& plain) { members.emplace_back(key, plain); }, value);
        try {
            Files::WriteSafely(store.file, JsonNode(std::move(members)).Write(true));
            store.isChanged = false;
            return true;
        } catch (...) {
            Log::Exception(std::current_exception(), "The preferences aren't saved");
            return false;
        }
    });
}

void Reload() {
    Store& store = TheStore();
    std::lock_guard guard(store.lock);
    store.file.clear();
}

}
