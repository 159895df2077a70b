#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace Halvex {

// Work that is done in steps, one a frame.
class SchedulerTask {
public:
    virtual ~SchedulerTask() = default;
    // True when it has finished.
    virtual bool Invoke() = 0;
};

// Calls back once, after so many scaled seconds.
class SchedulerActionTask : public SchedulerTask {
public:
    explicit SchedulerActionTask(std::function<void()> callback, float delay = 0)
        : callback(std::move(callback)), delayTime(delay) {}
    bool Invoke() override;

private:
    std::function<void()> callback;
    float delayTime;
};

// Steps its tasks once a frame. One that fails is logged and dropped. For the main thread.
class Scheduler {
public:
    using Task = std::shared_ptr<SchedulerTask>;

    // Added while the tasks are stepped, it starts in the next frame.
    void AddTask(Task task) { tasks.push_back(std::move(task)); }
    // The answer can be given to RemoveTask.
    Task AddActionTask(std::function<void()> callback, float delay = 0);
    // The same, with values that are handed to the callback.
    template <class Function, class... Values> Task AddDelayedTask(Function callback, float delay, Values... values) {
        return AddActionTask([=] { callback(values...); }, delay);
    }
    void RemoveTask(const Task& task);
    void ProcessScheduledTasks();
    int Count() const { return static_cast<int>(tasks.size()); }

private:
    std::vector<Task> tasks;
    int currentIndex = -1, endIndex = -1; // of the running pass
};

}
