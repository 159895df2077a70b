#include "framework/general/storage/CustomPreferences.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Modules::General::CustomPreferences {

namespace Store = Engine::Preferences;

static void SaveIf(bool isSaveImmediately) {
    if (isSaveImmediately) Store::Save();
}

void SetBool(const std::string& key, bool value, bool isSaveImmediately) { SetInt(key, value, isSaveImmediately); }
void SetInt(const std::string& key, int value, bool isSaveImmediately) {
    Store::SetInt(key, value);
    SaveIf(isSaveImmediately);
}
void SetFloat(const std::string& key, float value, bool isSaveImmediately) {
    Store::SetFloat(key, value);
    SaveIf(isSaveImmediately);
}
void SetDouble(const std::string& key, double value, bool isSaveImmediately) {
    SetString(key, Engine::Text::FromExactly(value), isSaveImmediately);
}
void SetDateTime(const std::string& key, Engine::DateTime value, bool isSaveImmediately) {
    SetString(key, std::to_string(value.ToBinary()), isSaveImmediately);
}
void SetString(const std::string& key, const std::string& value, bool isSaveImmediately) {
    Store::SetText(key, value);
    SaveIf(isSaveImmediately);
}

bool GetBool(const std::string& key, bool defaultValue) { return Store::GetInt(key, defaultValue) == 1; }
int GetInt(const std::string& key, int defaultValue) { return Store::GetInt(key, defaultValue); }
float GetFloat(const std::string& key, float defaultValue) { return Store::GetFloat(key, defaultValue); }
double GetDouble(const std::string& key, double defaultValue) {
    return Engine::Text::ToDouble(Store::GetText(key)).value_or(defaultValue);
}

Engine::DateTime GetDateTime(const std::string& key, Engine::DateTime defaultValue) {
    auto binary = Engine::Text::ToInt64(Store::GetText(key));
    if (!binary) return defaultValue;
    try {
        return Engine::DateTime::FromBinary(*binary);
    } catch (const Engine::ArgumentError&) {
        return defaultValue;
    }
}

std::string GetString(const std::string& key, const std::string& defaultValue) {
    return Store::GetText(key, defaultValue);
}

bool TryReadObject(const std::string& text, const Engine::Type& type, void* value) {
    try {
        Engine::Json::Fill(type, value, Engine::JsonNode::Parse(text));
        return true;
    } catch (const Engine::FormatError&) {
        return false;
    }
}

bool HasKey(const std::string& key) { return Store::Has(key); }
void DeleteKey(const std::string& key) {
    Store::Delete(key);
    Store::Save();
}
void DeleteAll() {
    Store::DeleteAll();
    Store::Save();
}
void Save() { Store::Save(); }

}
