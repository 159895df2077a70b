#include "framework/foundation/HalvexFoundation.h"

#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/AppProfile.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "phone/Java.h"

namespace Halvex {

DESCRIBED(HalvexFoundation)

namespace {

class HalvexFoundation_Android : public HalvexFoundation_Dummy {
public:
    void StartImpl() override {
        Engine::Log::Information(">>>>> HalvexFoundation_Android StartImpl");
        foundationClass.CallStatic(
            "setSharedFileProviderAuthorities", {AppProfile::GooglePlay()->GetSharedFilesProviderAuthorities()});
        foundationClass.CallStatic("start");
    }
    Halvex::LogLevel LogLevel() override { return static_cast<Halvex::LogLevel>(logClass.CallStatic<int>("getLevel")); }
    void SetLogLevel(Halvex::LogLevel level) override { logClass.CallStatic("setLevel", {static_cast<int>(level)}); }
    std::string InternalStoragePath() override {
        return foundationClass.CallStatic<std::string>("getInternalStoragePath");
    }
    std::string ExternalStoragePath() override {
        return foundationClass.CallStatic<std::string>("getExternalStoragePath");
    }
    void ShowApplicationSettingsImpl() override { foundationClass.CallStatic("openApplicationSettings"); }
    void RequestPermissionImpl(NativePermission permission, PermissionDelegate callback) override;

private:
    const Phone::JavaClass foundationClass{"org.halvex.foundation.Foundation"}, logClass{"org.halvex.foundation.Log"};
};

}

HalvexFoundation_Dummy& HalvexFoundation::GetPhone() {
    if (!phone) phone = std::make_shared<HalvexFoundation_Android>();
    return *phone;
}

std::string HalvexFoundation_Dummy::InternalStoragePath() { return Engine::Application::DataFolder(); }

static constexpr double LongestBreak = 5; // minutes within one seance

Engine::Ref<HalvexFoundation> HalvexFoundation::Instance() {
    if (instance) return instance;
    if (auto found = Engine::Scene::FindAll<HalvexFoundation>(); !found.empty()) return instance = found.front();
    auto object = Engine::SceneObject::Create(UNIQUE_NAME);
    object->SetSurvivesLoads(true);
    return instance = object->AddComponent<HalvexFoundation>();
}

std::shared_ptr<HalvexHostBuilder> HalvexFoundation::CreateHost() { return std::make_shared<HalvexHostBuilder>(); }

void HalvexFoundation::AssertStarted() {
    if (!instance || !instance->started)
        throw Engine::InvalidOperationError("Operation failed due Foundation is not started yet");
}
void HalvexFoundation::AssertNativeStarted() {
    if (!runNative)
        throw Engine::InvalidOperationError("Operation failed due Foundation native plugin is not started yet");
}

void HalvexFoundation::RunStage1() {
    if (!runNative) runNative = Engine::Log::Guard([this] { GetPhone().StartImpl(); }, "Foundation");
}

void HalvexFoundation::RunStage2() {
    if (started) return;
    UpdateAdvertisingIdentifier(false);
    started = true;
}

void HalvexFoundation::RunStage3() {
    if (!started) return;
    completelyReady = true;
    Tell<IOnAppLaunchJP>(Launch);
    ProcessOnResume(true);
}

void HalvexFoundation::UpdateAdvertisingIdentifier(bool force) {
    if (!force && !advertisingIdentifier.empty()) return;
    Engine::Application::RequestAdvertisingIdentifier(
        [self = Engine::Ref(this)](const std::string& identifier, bool, const std::string&) {
            if (self && !identifier.empty()) self->advertisingIdentifier = identifier;
        });
}

template <class JoinPoint> void HalvexFoundation::Tell(Engine::EventOf<HalvexFoundation>& event) {
    event();
    AopManager::Instance().Advice<JoinPoint>();
}

void HalvexFoundation::ProcessOnPause(bool isQuitting) {
    if (std::exchange(paused, true)) return;
    if (isQuitting) {
        Tell<IOnSeanceCompleteJP>(SeanceComplete);
    } else {
        Tell<IOnSeancePauseJP>(SeancePause);
        lastSeancePauseTime = Engine::DateTime::UtcNow();
    }
    Tell<IOnAppPauseJP>(Pause);
    LatePause();
}

void HalvexFoundation::ProcessOnResume(bool isLaunching) {
    if (!std::exchange(paused, false)) return;
    EarlyResume();
    Tell<IOnAppResumeJP>(Resume);
    bool wasLong =
        lastSeancePauseTime && (Engine::DateTime::UtcNow() - *lastSeancePauseTime).TotalMinutes() > LongestBreak;
    if (isLaunching || wasLong)
        Tell<IOnSeanceStartJP>(SeanceStart);
    else
        Tell<IOnSeanceResumeJP>(SeanceResume);
}

void HalvexFoundation::ProcessOnQuit() {
    if (!completelyReady) return;
    ProcessOnPause(true);
    Tell<IOnAppQuitJP>(Quit);
}

void HalvexFoundation::OnApplicationPause(bool isPaused) {
    // Whoever quits is sent to the background first.
    if (completelyReady) isPaused ? ProcessOnPause(Engine::Application::IsQuitting()) : ProcessOnResume(false);
}

NativePermissionStatus HalvexFoundation::ReadPermissions(const std::string& reply) {
    JsonNode node;
    try {
        node = JsonNode::ParseJsonString(reply);
    } catch (const Engine::Error&) {}
    if (!node.AsObject()) {
        Engine::Log::Error(">>>>> Failed to parse json");
        return NativePermissionStatus::Unauthorized;
    }
    auto status = NativePermissionStatus::Granted;
    for (const auto& [permission, answer] : *node.AsObject()) {
        auto number = static_cast<NativePermissionStatus>(JsonNode(answer).AsInt32());
        if (number == NativePermissionStatus::Denied) return number;
        if (number != NativePermissionStatus::Granted) status = NativePermissionStatus::Unauthorized;
    }
    return status;
}

void HalvexFoundation_Android::RequestPermissionImpl(NativePermission permission, PermissionDelegate callback) {
    Engine::Log::Information(">>>>> HalvexFoundation_Android RequestPermissionImpl start");
    auto answer = [callback](NativePermissionStatus status) {
        if (callback) callback(status);
    };
    switch (permission) {
    case NativePermission::None:
    case NativePermission::LocalNotifications: return answer(NativePermissionStatus::Granted);
    case NativePermission::Gallery: {
        auto handler = std::make_shared<Phone::JavaProxy>("org.halvex.foundation.EngineMessageHandler",
            [answer](const std::string&, const Phone::JavaValues& arguments) {
                Engine::Log::Information(">>>>> HalvexFoundation_Android onComplete");
                const std::string* reply = arguments.empty() ? nullptr : std::get_if<std::string>(&arguments[0]);
                auto status = HalvexFoundation::ReadPermissions(reply ? *reply : "");
                Engine::Log::Information(">>>>> HalvexFoundation_Android onComplete Finish");
                Engine::MainThread::Run([answer, status] { answer(status); });
                return Phone::JavaValue();
            });
        foundationClass.CallStatic(
            "requestPermissions", {std::vector<std::string>{"android.permission.WRITE_EXTERNAL_STORAGE"}, handler});
        Engine::Log::Information(">>>>> HalvexFoundation_Android RequestPermissionImpl finish");
        return;
    }
    }
    Engine::Log::Warning("Failed to associate permission '" + std::to_string(static_cast<int>(permission)) +
        "' with native permissions.");
    answer(NativePermissionStatus::Unauthorized);
}

}
