#pragma once

#include <mutex>
#include <typeindex>

#include "framework/general/abstraction/Analytics.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "services/analytics/FirebaseModules.h"
#include "services/analytics/SendingQueue.h"

namespace Modules::Analytics {

class ZkFirebaseSettings : public General::ScriptableSingleton<ZkFirebaseSettings> {
public:
    // While this is off, the service only counts players, and the game's events don't reach it.
    bool ShouldSendGameAnalytics() const { return shouldSendGameAnalytics; }
    // The rest is for games that get their settings from this service.
    std::int64_t CacheExpiration() const { return cacheExpiration; } // seconds
    struct DefaultValueStruct {
        std::string key, value, description;
        DESCRIBE(DefaultValueStruct, (), key, value, description)
    };
    const std::vector<DefaultValueStruct>& DefaultValues() const { return defaultValues; }

private:
    bool shouldSendGameAnalytics = false;
    std::int64_t cacheExpiration = 3600;
    std::vector<DefaultValueStruct> defaultValues;
    DESCRIBE(ZkFirebaseSettings, General::ScriptableSingleton<ZkFirebaseSettings>, shouldSendGameAnalytics,
        cacheExpiration, defaultValues)
};

// The way to the analytics library. It starts only after the player has been asked for consent.
namespace FirebaseManager {

// Raised on a worker, once every module has started.
inline Engine::EventOf<struct Raiser> OnInitialize;

void SetUserConsent(bool isGiven);
// Quits the program when nobody has asked the player for consent.
void Initialize(Engine::Ref<ZkFirebaseSettings> settings);

std::shared_ptr<IFirebaseModule> GetModule(std::type_index area);
// The module that serves an area, such as IFirebaseDatabase.
template <class T> std::shared_ptr<T> GetModule() { return std::dynamic_pointer_cast<T>(GetModule(typeid(T))); }

inline void LogEvent(const std::string& name, const FirebaseParameters& parameters) {
    GetModule<IFirebaseAnalytics>()->LogEvent(name, parameters);
}
inline void SetUserProperty(const std::string& name, const std::string& value) {
    GetModule<IFirebaseAnalytics>()->SetUserProperty(name, value);
}
inline void SetScreenName(const std::string& name, const std::string& screenClass) {
    GetModule<IFirebaseAnalytics>()->SetScreenName(name, screenClass);
}
inline void SetUserId(const std::string& id) { GetModule<IFirebaseAnalytics>()->SetUserId(id); }

inline float GetRemoteSettingsFloat(const std::string& key) {
    return GetModule<IFirebaseRemoteConfig>()->GetRemoteSettingsFloat(key);
}
inline int GetRemoteSettingsInt(const std::string& key) {
    return GetModule<IFirebaseRemoteConfig>()->GetRemoteSettingsInt(key);
}
inline bool GetRemoteSettingsBool(const std::string& key) {
    return GetModule<IFirebaseRemoteConfig>()->GetRemoteSettingsBool(key);
}
inline std::string GetRemoteSettingsString(const std::string& key) {
    return GetModule<IFirebaseRemoteConfig>()->GetRemoteSettingsString(key);
}
inline bool IsLoggedIn() { return GetModule<IFirebaseAuthentication>()->IsLoggedIn(); }
inline void SignIn(const std::string& token, std::function<void(bool)> callback) {
    GetModule<IFirebaseAuthentication>()->SignIn(token, std::move(callback));
}
inline void SetUserData(const std::string& data, std::function<void(bool)> callback) {
    GetModule<IFirebaseDatabase>()->SetUserData(data, std::move(callback));
}
inline void GetUserData(std::function<void(const std::string&)> callback) {
    GetModule<IFirebaseDatabase>()->GetUserData(std::move(callback));
}

}

class FirebaseAnalyticsServiceImplementor : public General::Abstraction::IAnalyticsService {
public:
    bool IsAsyncWorkAvailable() const override { return true; }
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    // The library knows the player by this name, too, as soon as it has started.
    void SetDeviceId(const std::string& userId) override;
    void SetUserConsent(bool isGiven) override { FirebaseManager::SetUserConsent(isGiven); }
    void Initialize() override;
    // A worker sends the events, in their order.
    void SendEvent(const std::string& eventName, const General::Abstraction::EventParameters& parameters) override;
    void SetUserProperty(const std::string& name, const std::string& value) {
        FirebaseManager::SetUserProperty(name, value);
    }
    void SetScreenName(const std::string& name, const std::string& screenClass) {
        FirebaseManager::SetScreenName(name, screenClass);
    }
    float GetRemoteSettingsFloat(const std::string& key) const { return FirebaseManager::GetRemoteSettingsFloat(key); }
    int GetRemoteSettingsInt(const std::string& key) const { return FirebaseManager::GetRemoteSettingsInt(key); }
    bool GetRemoteSettingsBool(const std::string& key) const { return FirebaseManager::GetRemoteSettingsBool(key); }
    std::string GetRemoteSettingsString(const std::string& key) const {
        return FirebaseManager::GetRemoteSettingsString(key);
    }
    bool IsLoggedIn() const { return FirebaseManager::IsLoggedIn(); }
    void SignIn(const std::string& token, std::function<void(bool)> callback) {
        FirebaseManager::SignIn(token, std::move(callback));
    }
    void SetUserData(const std::string& data, std::function<void(bool)> callback) {
        FirebaseManager::SetUserData(data, std::move(callback));
    }
    void GetUserData(std::function<void(const std::string&)> callback) {
        FirebaseManager::GetUserData(std::move(callback));
    }

private:
    void FinishStart();
    std::mutex lock;
    bool isInitialized = false;
    std::string savedDeviceId;
    SendingQueue events;
    Engine::Listening listening;
    Engine::Object life; // the device's name may come when the service has gone
    DESCRIBE(FirebaseAnalyticsServiceImplementor, (General::Abstraction::IAnalyticsService))
};

}
