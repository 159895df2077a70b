#include "framework/container/storage/KeyValueStorage.h"

#include "engine/core/Errors.h"
#include "engine/device/Preferences.h"

namespace Modules::Halvex {

namespace Store = Engine::Preferences;

bool PreferencesStorage::ContainsKey(const std::string& key) const { return Store::Has(key); }
bool PreferencesStorage::Remove(const std::string& key) {
    bool isStored = Store::Has(key);
    Store::Delete(key);
    return isStored;
}
std::optional<std::string> PreferencesStorage::TryGetValue(const std::string& key) const {
    return Store::Has(key) ? std::optional(Store::GetText(key)) : std::nullopt;
}
void PreferencesStorage::SetValue(const std::string& key, const std::string& value) { Store::SetText(key, value); }
void PreferencesStorage::Save() {
    if (!Store::Save()) throw Engine::InputOutputError("The preferences can't be written.");
}

}
