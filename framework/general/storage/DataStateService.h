#pragma once

#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/CustomPreferences.h"
#include "framework/general/storage/DataState.h"

namespace Modules::General {

// Values under dotted paths that everybody shares. Mirrored ones are also in the preferences, under their whole path,
// and come back from there after a restart.
class IDataStateService {
public:
    virtual ~IDataStateService() = default;
    virtual DataState& State() = 0;
    virtual void Remove(const std::string& path) = 0;

    template <class T> T Get(const std::string& path, T defaultValue) {
        T value;
        if (State().TryGet(path, value)) return value;
        State().Set(path, ReadMirrored(path, std::move(defaultValue)));
        return State().Get<T>(path);
    }
    std::string Get(const std::string& path, const char* defaultValue) { return Get(path, std::string(defaultValue)); }
    // The value in memory, without a look into the preferences.
    template <class T> bool TryGet(const std::string& path, T& value) { return State().TryGet(path, value); }
    template <class T> void Set(const std::string& path, T value, bool writeToPrefs = false) {
        if (writeToPrefs) WriteMirrored(path, value);
        State().Set(path, std::move(value));
    }
    void Set(const std::string& path, const char* text, bool writeToPrefs = false) {
        Set(path, std::string(text), writeToPrefs);
    }
    void AddListener(const std::string& path, DataState::UpdateCallback callback) {
        State().AddListener(path, std::move(callback));
    }
    void RemoveListener(const std::string& path) { State().RemoveListener(path); }

private:
    template <class T> static T ReadMirrored(const std::string& key, T otherwise) {
        if constexpr (std::is_same_v<T, bool>)
            return CustomPreferences::GetBool(key, otherwise);
        else if constexpr (std::is_same_v<T, int>)
            return CustomPreferences::GetInt(key, otherwise);
        else if constexpr (std::is_same_v<T, float>)
            return CustomPreferences::GetFloat(key, otherwise);
        else if constexpr (std::is_same_v<T, std::string>)
            return CustomPreferences::GetString(key, otherwise);
        else if constexpr (std::is_same_v<T, Engine::DateTime>)
            return CustomPreferences::GetDateTime(key, otherwise);
        else
            return CustomPreferences::GetObjectValue(key, std::move(otherwise));
    }
    template <class T> static void WriteMirrored(const std::string& key, const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            CustomPreferences::SetBool(key, value);
        else if constexpr (std::is_same_v<T, int>)
            CustomPreferences::SetInt(key, value);
        else if constexpr (std::is_same_v<T, float>)
            CustomPreferences::SetFloat(key, value);
        else if constexpr (std::is_same_v<T, std::string>)
            CustomPreferences::SetString(key, value);
        else if constexpr (std::is_same_v<T, Engine::DateTime>)
            CustomPreferences::SetDateTime(key, value);
        else
            CustomPreferences::SetString(key, Engine::Json::Write(value));
    }
};

class DataStateService : public IDataStateService, public IInitializableService {
public:
    // The one that the start-up queue has made, or one made now.
    static std::shared_ptr<IDataStateService> Instance();

    DataState& State() override { return state; }
    void Remove(const std::string& path) override;
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

private:
    DataState state;
    DESCRIBE(DataStateService, (IDataStateService, IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

}
