#pragma once

#include <string>
#include <type_traits>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"
#include "engine/device/Preferences.h"
#include "framework/general/serialization/JsonConvert.h"

// Every kind of value in the preferences store, each in its fixed form. Setters write to the disk only when asked to.
namespace Modules::General::CustomPreferences {

void SetBool(const std::string& key, bool value, bool isSaveImmediately = false);
void SetInt(const std::string& key, int value, bool isSaveImmediately = false);
void SetFloat(const std::string& key, float value, bool isSaveImmediately = false);
void SetDouble(const std::string& key, double value, bool isSaveImmediately = false);
void SetDateTime(const std::string& key, Engine::DateTime value, bool isSaveImmediately = false);
void SetString(const std::string& key, const std::string& value, bool isSaveImmediately = false);

// Only a stored 1 counts as true.
bool GetBool(const std::string& key, bool defaultValue = false);
int GetInt(const std::string& key, int defaultValue = 0);
float GetFloat(const std::string& key, float defaultValue = 0);
double GetDouble(const std::string& key, double defaultValue = 0);
Engine::DateTime GetDateTime(const std::string& key, Engine::DateTime defaultValue = Engine::DateTime::Minimum());
std::string GetString(const std::string& key, const std::string& defaultValue = {});

template <class T>
requires std::is_enum_v<T>
void SetEnumValue(const std::string& key, T value, bool isSaveImmediately = false) {
    SetInt(key, static_cast<int>(value), isSaveImmediately);
}
template <class T>
requires std::is_enum_v<T> T GetEnumValue(const std::string& key, T defaultValue = {}) {
    return static_cast<T>(GetInt(key, static_cast<int>(defaultValue)));
}

// Anything described, as JSON; an absent one as an empty text, so that a later read answers the default.
template <class T> void SetObjectValue(const std::string& key, const T& value, bool saveImmediately = false) {
    Engine::JsonNode node = Engine::Json::ToNode(value);
    SetString(key, node.IsNull() ? "" : node.Write(), saveImmediately);
}
// False, with a value that may be half read, for a text that the platform's reader refuses.
bool TryReadObject(const std::string& text, const Engine::Type& type, void* value);
template <class T> T GetObjectValue(const std::string& key, T defaultValue = {}) {
    std::string text = GetString(key);
    if (text.empty()) return defaultValue;
    T value{};
    if (TryReadObject(text, Engine::StoredTypeOf<T>(), &value)) return value;
    return JsonConvert::DeserializeObject<T>(text);
}

bool HasKey(const std::string& key);
void DeleteKey(const std::string& key); // saves
void DeleteAll();                       // saves
void Save();

}
