#include "framework/foundation/Scheduler.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace Halvex {

bool SchedulerActionTask::Invoke() {
    delayTime -= Engine::Time::Delta();
    if (delayTime > 0) return false;
    if (callback) callback();
    return true;
}

Scheduler::Task Scheduler::AddActionTask(std::function<void()> callback, float delay) {
    AddTask(std::make_shared<SchedulerActionTask>(std::move(callback), delay));
    return tasks.back();
}

void Scheduler::RemoveTask(const Task& task) {
    auto place = std::find(tasks.begin(), tasks.end(), task);
    if (place == tasks.end()) return;
    int index = static_cast<int>(place - tasks.begin());
    tasks.erase(place);
    // Keeps a running pass in step, so that it neither skips a task nor goes beyond the last one.
    if (index <= currentIndex) currentIndex--;
    if (index < endIndex) endIndex--;
}

void Scheduler::ProcessScheduledTasks() {
    if (tasks.empty()) return;
    endIndex = Count();
    for (currentIndex = 0; currentIndex < endIndex; currentIndex++) {
        Task task = tasks[currentIndex];
        bool hasFinished = true;
        Engine::Log::Guard([&] { hasFinished = task->Invoke(); }, "Foundation scheduler");
        if (hasFinished) RemoveTask(task);
    }
    currentIndex = endIndex = -1;
}

}
