#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "phone/Firebase.h"

// The areas of the outside analytics library. What this game doesn't use is served by dummies that answer nothing.
namespace Modules::Analytics {

using FirebaseParameters = std::map<std::string, Phone::Firebase::Value>;

class IFirebaseModule : public Engine::Interface {
public:
    // Modules of the highest priority start first, and the others wait for them.
    virtual int InitializationPriority() const { return 0; }
    virtual Engine::Task<> Initialize() { return Engine::Task<>::Done(); }
};

class IFirebaseInitialization : public IFirebaseModule {};
class IFirebaseCrashlytics : public IFirebaseModule {};

class IFirebaseAnalytics : public IFirebaseModule {
public:
    virtual void SetUserConsent(bool isGiven) = 0;
    virtual void LogEvent(const std::string& name, const FirebaseParameters& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetScreenName(const std::string& name, const std::string& screenClass) = 0;
    virtual void SetUserId(const std::string& id) = 0;
};

class IFirebaseAuthentication : public IFirebaseModule {
public:
    virtual bool IsLoggedIn() const = 0;
    virtual void SignIn(const std::string& token, std::function<void(bool)> callback) = 0;
};

class IFirebaseDatabase : public IFirebaseModule {
public:
    virtual void SetUserData(const std::string& data, std::function<void(bool)> callback) = 0;
    virtual void GetUserData(std::function<void(const std::string&)> callback) = 0;
};

class IFirebaseRemoteConfig : public IFirebaseModule, public Engine::EventOwner<IFirebaseRemoteConfig> {
public:
    Engine::EventOf<IFirebaseRemoteConfig, bool> OnRemoteConfigFetch;
    virtual bool IsDataFetched() const = 0;
    virtual float GetRemoteSettingsFloat(const std::string& key) const = 0;
    virtual int GetRemoteSettingsInt(const std::string& key) const = 0;
    virtual bool GetRemoteSettingsBool(const std::string& key) const = 0;
    virtual std::string GetRemoteSettingsString(const std::string& key) const = 0;
};

// Looks for what the library needs on this phone. The other modules start even when something is missing.
class FirebaseInitializationImplementation : public IFirebaseInitialization {
public:
    int InitializationPriority() const override { return 100; }
    Engine::Task<> Initialize() override;
};

class FirebaseCrashlyticsImplementation : public IFirebaseCrashlytics {};

class FirebaseAnalyticsImplementation : public IFirebaseAnalytics {
public:
    void SetUserConsent(bool isGiven) override;
    void LogEvent(const std::string& name, const FirebaseParameters& parameters) override {
        Phone::Firebase::LogEvent(name, parameters);
    }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        Phone::Firebase::SetUserProperty(name, value);
    }
    void SetScreenName(const std::string& name, const std::string& screenClass) override {
        Phone::Firebase::SetCurrentScreen(name, screenClass);
    }
    void SetUserId(const std::string& id) override { Phone::Firebase::SetUserId(id); }
};

// Counts players and nothing else: the game's events don't reach the library.
class FirebaseAnalyticsAttribution : public FirebaseAnalyticsImplementation {
public:
    void LogEvent(const std::string&, const FirebaseParameters&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}
    void SetScreenName(const std::string&, const std::string&) override {}
};

class FirebaseInitializationDummy : public IFirebaseInitialization {};
class FirebaseCrashlyticsDummy : public IFirebaseCrashlytics {};

class FirebaseAnalyticsDummy : public IFirebaseAnalytics {
public:
    void SetUserConsent(bool) override {}
    void LogEvent(const std::string&, const FirebaseParameters&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}
    void SetScreenName(const std::string&, const std::string&) override {}
    void SetUserId(const std::string&) override {}
};

class FirebaseAuthenticationDummy : public IFirebaseAuthentication {
public:
    bool IsLoggedIn() const override { return false; }
    void SignIn(const std::string&, std::function<void(bool)> callback) override {
        if (callback) callback(false);
    }
};

class FirebaseDatabaseDummy : public IFirebaseDatabase {
public:
    void SetUserData(const std::string&, std::function<void(bool)> callback) override {
        if (callback) callback(false);
    }
    void GetUserData(std::function<void(const std::string&)> callback) override {
        if (callback) callback("");
    }
};

class FirebaseRemoteConfigDummy : public IFirebaseRemoteConfig {
public:
    Engine::Task<> Initialize() override {
        Raise(OnRemoteConfigFetch, false);
        return Engine::Task<>::Done();
    }
    bool IsDataFetched() const override { return false; }
    float GetRemoteSettingsFloat(const std::string&) const override { return 0; }
    int GetRemoteSettingsInt(const std::string&) const override { return 0; }
    bool GetRemoteSettingsBool(const std::string&) const override { return false; }
    std::string GetRemoteSettingsString(const std::string&) const override { return {}; }
};

}
