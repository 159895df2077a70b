#pragma once

#include <mutex>
#include <vector>

#include "engine/scene/Component.h"
#include "framework/general/scheduling/IScheduler.h"

namespace Modules::General {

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
    void UnscheduleAllMethodForTarget(Target target) override;
    void UnscheduleMethod(Target target, Engine::Action method) override;
    void UnscheduleTask(const Task& task) override;
    void PauseMethod(Target target, Engine::Action method) override;
    void UnpauseMethod(Target target, Engine::Action method) override;
    void PauseAllMethodForTarget(Target target) override;
    void UnpauseAllMethodForTarget(Target target) override;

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
