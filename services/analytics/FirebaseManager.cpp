#include "services/analytics/FirebaseManager.h"

#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/device/Application.h"
#include "framework/general/CustomDebug.h"
#include "framework/general/DeviceInfo.h"
#include "phone/Firebase.h"

namespace Modules::Analytics {

namespace CustomDebug = General::CustomDebug;

namespace FirebaseManager {

static std::atomic<bool> isConsentSpecified = false, sendsGameAnalytics = true;

void SetUserConsent(bool isGiven) {
    CustomDebug::LogFormat("[Firebase] Requested set user consent to {0}", isGiven);
    Phone::Firebase::SetAnalyticsCollectionEnabled(isGiven);
    isConsentSpecified = true;
    CustomDebug::LogFormat("[Firebase] Set user consent to {0}", isGiven);
}

void Initialize(bool shouldSendGameAnalytics) {
    if (!isConsentSpecified) {
        Engine::Log::Error("You should call SetUserConsent method before Initialize!");
        return Engine::Application::Quit();
    }
    sendsGameAnalytics = shouldSendGameAnalytics;
    Engine::Workers::Post([] {
        std::string missing = Phone::Firebase::CheckAndFixDependencies();
        if (!missing.empty()) Engine::Log::Error("Could not resolve all Firebase dependencies: " + missing);
        OnInitialize();
    });
}

void LogEvent(const std::string& name, const General::Abstraction::EventParameters& parameters) {
    if (sendsGameAnalytics) Phone::Firebase::LogEvent(name, {parameters.begin(), parameters.end()});
}
void SetUserProperty(const std::string& name, const std::string& value) {
    if (sendsGameAnalytics) Phone::Firebase::SetUserProperty(name, value);
}
void SetScreenName(const std::string& name, const std::string& screenClass) {
    if (sendsGameAnalytics) Phone::Firebase::SetCurrentScreen(name, screenClass);
}
void SetUserId(const std::string& id) { Phone::Firebase::SetUserId(id); }

}

void FirebaseAnalyticsServiceImplementor::SetDeviceId(const std::string& userId) {
    std::lock_guard guard(lock);
    savedDeviceId = userId;
    if (isInitialized) FirebaseManager::SetUserId(userId);
}

void FirebaseAnalyticsServiceImplementor::Initialize() {
    FirebaseManager::OnInitialize += Engine::Bind(this, &FirebaseAnalyticsServiceImplementor::OnStarted);
    FirebaseManager::Initialize(ZkFirebaseSettings::Instance()->ShouldSendGameAnalytics());
}

void FirebaseAnalyticsServiceImplementor::OnStarted() {
    FirebaseManager::OnInitialize -= Engine::Bind(this, &FirebaseAnalyticsServiceImplementor::OnStarted);
    std::string known;
    {
        std::lock_guard guard(lock);
        isInitialized = true;
        known = savedDeviceId;
    }
    auto finish = [this](const std::string& deviceId) {
        SetDeviceId(deviceId);
        OnServiceInitialized(*this, General::InitializationStatus::Success);
    };
    known.empty() ? General::DeviceInfo::RequestDeviceId(finish) : finish(known);
}

void FirebaseAnalyticsServiceImplementor::SendEvent(const std::string& eventName, const General::Abstraction::EventParameters& parameters) {
    Engine::Workers::Post([=] { FirebaseManager::LogEvent(eventName, parameters); });
}

}
