#include "services/analytics/FirebaseManager.h"

#include <algorithm>
#include <atomic>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "framework/general/device/DeviceInfo.h"
#include "services/analytics/privacy/UserConsent.h"

namespace Modules::Analytics {

DESCRIBED(ZkFirebaseSettings::DefaultValueStruct)
DESCRIBED(ZkFirebaseSettings)
DESCRIBED(FirebaseAnalyticsServiceImplementor)

namespace FirebaseManager {

struct Raiser : Engine::EventRaiser<Raiser> {};

using Module = std::shared_ptr<IFirebaseModule>;

static std::atomic<bool> isConsentSpecified = false;
static std::mutex lock;

// Under the lock.
static std::map<std::type_index, Module>& FirebaseModules() {
    static std::map<std::type_index, Module> modules{
        {typeid(IFirebaseAnalytics), std::make_shared<FirebaseAnalyticsImplementation>()},
        {typeid(IFirebaseAuthentication), std::make_shared<FirebaseAuthenticationDummy>()},
        {typeid(IFirebaseCrashlytics), std::make_shared<FirebaseCrashlyticsImplementation>()},
        {typeid(IFirebaseDatabase), std::make_shared<FirebaseDatabaseDummy>()},
        {typeid(IFirebaseInitialization), std::make_shared<FirebaseInitializationImplementation>()},
        {typeid(IFirebaseRemoteConfig), std::make_shared<FirebaseRemoteConfigDummy>()},
    };
    return modules;
}

Module GetModule(std::type_index area) {
    std::lock_guard guard(lock);
    auto found = FirebaseModules().find(area);
    return found == FirebaseModules().end() ? nullptr : found->second;
}

void SetUserConsent(bool isGiven) {
    GetModule<IFirebaseAnalytics>()->SetUserConsent(isGiven);
    isConsentSpecified = true;
}

static const Privacy::ConsentReceiver firebaseConsent(&SetUserConsent);

// Whatever goes wrong with it is the task's error.
static Engine::Task<> Start(Module module) { co_await module->Initialize(); }

// Starts the modules of the highest priority, and the rest when they have ended in whatever way.
static void StartGroups(std::vector<Module> waiting) {
    if (waiting.empty()) return Raiser::Raise(OnInitialize);
    std::vector<Engine::Task<>> starting;
    int priority = waiting.front()->InitializationPriority();
    auto rest = std::find_if(waiting.begin(), waiting.end(),
        [&](const Module& module) { return module->InitializationPriority() != priority; });
    for (auto module = waiting.begin(); module != rest; ++module) starting.push_back(Start(*module));
    Engine::WhenAll(std::move(starting)).OnWorker([next = std::vector(rest, waiting.end())](const Engine::Task<>&) {
        StartGroups(next);
    });
}

void Initialize(Engine::Ref<ZkFirebaseSettings> settings) {
    if (!isConsentSpecified) {
        Engine::Log::Error("You should call SetUserConsent method before Initialize!");
        return Engine::Application::Quit();
    }
    std::vector<Module> modules;
    {
        std::lock_guard guard(lock);
        if (!settings || !settings->ShouldSendGameAnalytics())
            FirebaseModules()[typeid(IFirebaseAnalytics)] = std::make_shared<FirebaseAnalyticsAttribution>();
        for (const auto& [area, module] : FirebaseModules()) modules.push_back(module);
    }
    std::stable_sort(modules.begin(), modules.end(),
        [](const Module& a, const Module& b) { return a->InitializationPriority() > b->InitializationPriority(); });
    StartGroups(std::move(modules));
}

}

void FirebaseAnalyticsServiceImplementor::SetDeviceId(const std::string& userId) {
    std::lock_guard guard(lock);
    savedDeviceId = userId;
    if (isInitialized) FirebaseManager::SetUserId(Privacy::TellIdentifier(userId));
}

void FirebaseAnalyticsServiceImplementor::Initialize() {
    listening.To(FirebaseManager::OnInitialize, Engine::Bind(this, &FirebaseAnalyticsServiceImplementor::FinishStart));
    FirebaseManager::Initialize(ZkFirebaseSettings::Instance());
}

void FirebaseAnalyticsServiceImplementor::FinishStart() {
    listening.End();
    std::string known;
    {
        std::lock_guard guard(lock);
        isInitialized = true;
        known = savedDeviceId;
    }
    Engine::Callback<void(const std::string&)> finish([this, known](const std::string& deviceId) {
        {
            std::lock_guard guard(lock);
            if (savedDeviceId == known) // else somebody has named it meanwhile
                FirebaseManager::SetUserId(Privacy::TellIdentifier(savedDeviceId = deviceId));
        }
        Raise(OnServiceInitialized, *this, General::InitializationStatus::Success);
    });
    if (!known.empty()) return finish(known);
    Engine::MainThread::Post(
        [finish = std::move(finish).While(life)] { General::DeviceInfo::RequestDeviceId(finish); });
}

void FirebaseAnalyticsServiceImplementor::SendEvent(
    const std::string& eventName, const General::Abstraction::EventParameters& parameters) {
    events.Post([eventName, values = FirebaseParameters(parameters.begin(), parameters.end())] {
        FirebaseManager::LogEvent(eventName, values);
    });
}

}
