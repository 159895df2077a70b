#pragma once

#include "framework/general/storage/CustomPreferences.h"

namespace Game {

// A value in the preferences that reads and writes like a member: `stats.WasGameRated = true`.
template <class T> class Preference {
public:
    explicit Preference(const char* key, T defaultValue = {}, bool isSavedAtOnce = false)
        : key(key), defaultValue(defaultValue), isSavedAtOnce(isSavedAtOnce) {}
    Preference(const Preference&) = delete;

    operator T() const { return Get(); }
    T Get() const {
        namespace Store = Modules::General::CustomPreferences;
        if constexpr (std::is_same_v<T, bool>)
            return Store::GetBool(key, defaultValue);
        else if constexpr (std::is_same_v<T, int>)
            return Store::GetInt(key, defaultValue);
        else if constexpr (std::is_same_v<T, float>)
            return Store::GetFloat(key, defaultValue);
        else if constexpr (std::is_same_v<T, Engine::DateTime>)
            return Store::GetDateTime(key, defaultValue);
        else
            return Store::GetString(key, defaultValue);
    }
    const T& operator=(const T& value) const {
        namespace Store = Modules::General::CustomPreferences;
        if constexpr (std::is_same_v<T, bool>)
            Store::SetBool(key, value, isSavedAtOnce);
        else if constexpr (std::is_same_v<T, int>)
            Store::SetInt(key, value, isSavedAtOnce);
        else if constexpr (std::is_same_v<T, float>)
            Store::SetFloat(key, value, isSavedAtOnce);
        else if constexpr (std::is_same_v<T, Engine::DateTime>)
            Store::SetDateTime(key, value, isSavedAtOnce);
        else
            Store::SetString(key, value, isSavedAtOnce);
        return value;
    }
    void operator=(const Preference& other) const { *this = other.Get(); }
    void operator+=(const T& change) const { *this = Get() + change; }
    bool IsStored() const { return Modules::General::CustomPreferences::HasKey(key); }

private:
    const char* key;
    T defaultValue;
    bool isSavedAtOnce;
};

}
