#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

namespace Modules::General {

class SchedulerTask;

// Whose call it is: any object, told apart by its address. Calls of a component or scene object end with it, while an
// asset lives as long as it has any. Without a target nothing is called.
class SchedulerTarget {
public:
    SchedulerTarget() = default;
    SchedulerTarget(std::nullptr_t) {}
    template <class T> SchedulerTarget(T* target) : place(target) {
        if constexpr (std::is_polymorphic_v<T>) {
            address = dynamic_cast<const void*>(target);
            object = dynamic_cast<const Engine::Object*>(target);
        } else {
            address = target;
        }
    }
    template <class T> SchedulerTarget(const Engine::Ref<T>& target) : SchedulerTarget(target.Get()) {}

    bool IsEmpty() const { return !address; }
    bool IsDestroyed() const { return !object.IsEmpty() && !object; }
    bool operator==(const SchedulerTarget& other) const {
        return (address == other.address || place == other.place) && object == other.object;
    }

private:
    const void* address = nullptr;
    const void* place = nullptr; // as the caller sees it: in a destructor an object is only its base
    Engine::Ref<const Engine::Object> object;
};

// Calls back on the main thread, later or again and again. Safe from any thread. What is added or taken away counts
// from the next frame on. Times are seconds, scaled unless asked otherwise.
class IScheduler {
public:
    using Target = SchedulerTarget;
    using Task = std::shared_ptr<SchedulerTask>;
    virtual ~IScheduler() = default;

    // Repeats the callback. A call of the same target and callback gets the new interval instead and starts counting
    // anew.
    virtual void ScheduleMethod(
        Target target, Engine::Action method, float interval, bool isNeedUnscaledDeltaTime = false) = 0;
    // Repeats the callback in every frame.
    virtual void ScheduleMethod(Target target, Engine::Action method) = 0;
    // Calls back once. With a delay of 0 any thread hands work to the main thread's next frame.
    virtual Task CallMethodWithDelay(
        Target target, Engine::Action method, float delay, bool isNeedUnscaledDeltaTime = false) = 0;

    virtual void UnscheduleAllMethodForTarget(Target target) = 0;
    virtual void UnscheduleMethod(Target target, Engine::Action method) = 0;
    virtual void UnscheduleTask(const Task& task) = 0;

    // Paused calls keep the time they have waited.
    virtual void PauseMethod(Target target, Engine::Action method) = 0;
    virtual void UnpauseMethod(Target target, Engine::Action method) = 0;
    virtual void PauseAllMethodForTarget(Target target) = 0;
    virtual void UnpauseAllMethodForTarget(Target target) = 0;
};

// One scheduled call.
class SchedulerTask {
public:
    SchedulerTask(SchedulerTarget target, Engine::Action method, float interval, bool isNeedUnscaledDeltaTime,
        bool autoRemove = false)
        : interval(interval), autoRemove(autoRemove), isNeedUnscaledDeltaTime(isNeedUnscaledDeltaTime), target(target),
          method(std::move(method)) {}

    // Seconds until the next call. For the main thread.
    float GetRemainingTime() const {
        return interval - elapsed < 0 ? 0 : interval - elapsed > interval ? interval : interval - elapsed;
    }

private:
    friend class Scheduler;
    bool Matches(const SchedulerTarget& otherTarget, const Engine::Action* otherMethod) const {
        return target == otherTarget && (!otherMethod || method == *otherMethod);
    }
    // Whether its time passes.
    bool IsWaiting() const { return !paused && !target.IsEmpty() && method; }
    // True when the call is due. It is due once a frame at most; the time beyond counts for the frames to come.
    bool Advance(float seconds) {
        if (!IsWaiting()) return false;
        elapsed += seconds;
        if (!(elapsed >= interval)) return false;
        elapsed -= interval;
        return true;
    }

    float interval, elapsed = 0;
    bool autoRemove, isNeedUnscaledDeltaTime, paused = false, isRemoved = false;
    SchedulerTarget target;
    Engine::Action method;
};

// The program's one scheduler. It is made when first asked for, which only the main thread may do, and stays.
class Scheduler : public Engine::Component, public IScheduler {
public:
    static Engine::Ref<Scheduler> Instance();
    static Engine::Ref<Scheduler> InstanceIfExist();

    void ScheduleMethod(
        Target target, Engine::Action method, float interval, bool isNeedUnscaledDeltaTime = false) override;
    void ScheduleMethod(Target target, Engine::Action method) override { ScheduleMethod(target, std::move(method), 0); }
    Task CallMethodWithDelay(
        Target target, Engine::Action method, float delay, bool isNeedUnscaledDeltaTime = false) override;
    void UnscheduleAllMethodForTarget(Target target) override { Remove(target, nullptr); }
    void UnscheduleMethod(Target target, Engine::Action method) override { Remove(target, &method); }
    void UnscheduleTask(const Task& task) override;
    void PauseMethod(Target target, Engine::Action method) override { SetPaused(target, &method, true); }
    void UnpauseMethod(Target target, Engine::Action method) override { SetPaused(target, &method, false); }
    void PauseAllMethodForTarget(Target target) override { SetPaused(target, nullptr, true); }
    void UnpauseAllMethodForTarget(Target target) override { SetPaused(target, nullptr, false); }

protected:
    void OnAwake() override;
    void OnEnable() override;
    void Update() override;

private:
    void TellNext(float& seconds);
    // Calls `change` for every task of a target, or only for those with one method; for callers that hold the lock.
    template <class Change> int ForEachMatching(const Target& target, const Engine::Action* method, Change change);
    void Remove(const Target& target, const Engine::Action* method);
    void SetPaused(const Target& target, const Engine::Action* method, bool isPaused);

    // Guards the lists and what the tasks hold, but is never held while a callback runs.
    std::mutex lock;
    std::vector<Task> running, added;
    bool hasRemoved = false;

    DESCRIBE(Scheduler, (Engine::Component, IScheduler))
    static void DescribeAttributes(Engine::Type& type);
};

}
