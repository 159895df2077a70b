#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "framework/foundation/AopManager.h"
#include "framework/foundation/Scheduler.h"
#include "framework/foundation/Utilities.h"

namespace Halvex {

class HalvexHostBuilder;

enum class NativePermission { None, Gallery, LocalNotifications };
enum class NativePermissionStatus { Unauthorized, Granted, Denied };
enum class LogLevel { Disabled, ErrorsOnly, ErrorsAndWarnings, Debug, Info };

// What the foundation asks of the phone. This class stands in on devices where nobody answers: files lie in the
// program's own folder, and every permission is given.
class HalvexFoundation_Dummy {
public:
    using PermissionDelegate = std::function<void(NativePermissionStatus)>;
    virtual ~HalvexFoundation_Dummy() = default;
    virtual void StartImpl() {}
    virtual Halvex::LogLevel LogLevel() { return Halvex::LogLevel::Disabled; }
    virtual void SetLogLevel(Halvex::LogLevel) {}
    virtual std::string InternalStoragePath();
    virtual std::string ExternalStoragePath() { return InternalStoragePath(); }
    virtual void ShowApplicationSettingsImpl() {}
    virtual void RequestPermissionImpl(NativePermission, PermissionDelegate callback) {
        if (callback) callback(NativePermissionStatus::Granted);
    }
};

// Knows the program's life from its launch to its end and tells it in a fixed order, each step to its listeners first
// and to the aspects after them. Made when first asked for, it stays until the end. It starts in three stages, which
// the host builder runs; before the last one it tells nothing.
class HalvexFoundation : public BehaviourWrapper {
public:
    static constexpr const char* UNIQUE_NAME = "HalvexFoundation";
    static Engine::Ref<HalvexFoundation> Instance();
    static Engine::Ref<HalvexFoundation> InstanceIfExist() { return instance; }
    // Makes the builder, and with it starts the phone's part.
    static std::shared_ptr<HalvexHostBuilder> CreateHost();
    // These throw InvalidOperationError.
    static void AssertStarted();
    static void AssertNativeStarted();
    // A component on the foundation's object or below it, made there under this name when missing.
    template <class T> static Engine::Ref<T> GetExtensionComponentInstance(const std::string& name) {
        auto& owner = Instance()->Owner();
        if (auto found = owner.GetComponentBelow<T>()) return found;
        return Engine::SceneObject::Create(name, &owner)->template AddComponent<T>();
    }

    // To the background: SeancePause, Pause, LatePause. Back: EarlyResume, Resume, then SeanceResume, or SeanceStart
    // after more than five minutes. The end: SeanceComplete, Pause, LatePause unless it was in the background, then
    // Quit, which may come twice.
    Engine::EventOf<HalvexFoundation> Launch, EarlyResume, Resume, Pause, LatePause, Quit, SeanceStart, SeancePause,
        SeanceResume, SeanceComplete;

    bool Started() const { return started; }
    bool Paused() const { return paused; }
    static bool NativeStarted() { return runNative; }
    Halvex::Scheduler& GetScheduler() { return scheduler; }
    const std::string& AdvertisingIdentifier() const {
        return advertisingIdentifier;
    } // empty until the phone has answered
    void UpdateAdvertisingIdentifier(bool force);

    // The phone's part, which outlives the component. Another one in its place is started by the next host; without one
    // it is the phone's again.
    static void SetPhone(std::shared_ptr<HalvexFoundation_Dummy> value) {
        phone = std::move(value);
        runNative = false;
    }
    static LogLevel GetLogLevel() { return GetPhone().LogLevel(); }
    static void SetLogLevel(LogLevel level) { GetPhone().SetLogLevel(level); }
    static std::string InternalStoragePath() { return StartedPhone().InternalStoragePath(); }
    static std::string ExternalStoragePath() { return StartedPhone().ExternalStoragePath(); }
    static void ShowApplicationSettings() { StartedPhone().ShowApplicationSettingsImpl(); }
    // Asks the phone for a permission; the callback is always called.
    static void RequestPermission(NativePermission permission, std::function<void(NativePermissionStatus)> callback) {
        StartedPhone().RequestPermissionImpl(permission, std::move(callback));
    }
    // What the phone's reply, permissions with numbers, means: one refusal decides, and nothing but a clear yes is one.
    static NativePermissionStatus ReadPermissions(const std::string& reply);

    void RunStage1();
    void RunStage2();
    void RunStage3();

protected:
    void OnApplicationPause(bool isPaused) override;
    void OnApplicationQuit() override { ProcessOnQuit(); }
    void OnDestroy() override { ProcessOnQuit(); }
    void Update() override { scheduler.ProcessScheduledTasks(); }

private:
    static inline Engine::Ref<HalvexFoundation> instance;
    template <class JoinPoint> void Tell(Engine::EventOf<HalvexFoundation>& event);
    void ProcessOnPause(bool isQuitting);
    void ProcessOnResume(bool isLaunching);
    void ProcessOnQuit();

    bool started = false, completelyReady = false, paused = true;
    static HalvexFoundation_Dummy& StartedPhone() {
        AssertNativeStarted();
        return GetPhone();
    }
    static HalvexFoundation_Dummy& GetPhone();
    static inline std::shared_ptr<HalvexFoundation_Dummy> phone;
    static inline bool runNative = false;
    std::string advertisingIdentifier;
    Halvex::Scheduler scheduler;
    std::optional<Engine::DateTime> lastSeancePauseTime;
    DESCRIBE(HalvexFoundation, BehaviourWrapper)
};

}
