#pragma once

#include <atomic>
#include <mutex>

#include "framework/general/ScriptableSingleton.h"
#include "framework/general/abstraction/Analytics.h"

namespace Modules::Analytics {

class ZkFirebaseSettings : public General::ScriptableSingleton<ZkFirebaseSettings> {
public:
    // Off, the service only counts players, and the game's events don't reach it.
    bool ShouldSendGameAnalytics() const { return shouldSendGameAnalytics; }

private:
    bool shouldSendGameAnalytics = false;
    DESCRIBE(ZkFirebaseSettings, General::ScriptableSingleton<ZkFirebaseSettings>, shouldSendGameAnalytics)
};

// The way to the analytics library. It starts only after the player has been asked for consent.
namespace FirebaseManager {

// From a worker, once the library is ready.
inline Engine::Event<> OnInitialize;

void SetUserConsent(bool isGiven);
// Quits the program when nobody has asked for consent.
void Initialize(bool shouldSendGameAnalytics);
void LogEvent(const std::string& name, const General::Abstraction::EventParameters& parameters);
void SetUserProperty(const std::string& name, const std::string& value);
void SetScreenName(const std::string& name, const std::string& screenClass);
void SetUserId(const std::string& id);

}

class FirebaseAnalyticsServiceImplementor : public General::Abstraction::IAnalyticsService {
public:
    bool IsAsyncWorkAvailable() const override { return true; }
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    // Also the library's name for the player, as soon as it has started.
    void SetDeviceId(const std::string& userId) override;
    void SetUserConsent(bool isGiven) override { FirebaseManager::SetUserConsent(isGiven); }
    void Initialize() override;
    // On a worker.
    void SendEvent(const std::string& eventName, const General::Abstraction::EventParameters& parameters) override;
    void SetUserProperty(const std::string& name, const std::string& value) { FirebaseManager::SetUserProperty(name, value); }
    void SetScreenName(const std::string& name, const std::string& screenClass) { FirebaseManager::SetScreenName(name, screenClass); }

private:
    void OnStarted();
    std::mutex lock;
    bool isInitialized = false;
    std::string savedDeviceId;
    DESCRIBE(FirebaseAnalyticsServiceImplementor, (General::Abstraction::IAnalyticsService))
};

}
