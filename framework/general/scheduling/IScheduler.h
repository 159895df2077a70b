#pragma once

#include <memory>

#include "engine/core/Callback.h"

namespace Modules::General {

class SchedulerTask;

// Whose call it is: any object, told apart by its address. Calls of a component or scene object end with it, while an
// asset lives as long as it has any. Without a target nothing is called.
class SchedulerTarget {
public:
    SchedulerTarget() = default;
    SchedulerTarget(std::nullptr_t) {}
    template <class T> SchedulerTarget(T* target) {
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
    bool operator==(const SchedulerTarget& other) const { return address == other.address && object == other.object; }

private:
    const void* address = nullptr;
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

}
