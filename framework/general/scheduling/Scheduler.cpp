#include "framework/general/scheduling/Scheduler.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::General {

DESCRIBED(Scheduler)

static Engine::Ref<Scheduler> instance;

void Scheduler::DescribeAttributes(Engine::Type& type) {
    TakePlace<IScheduler>(type, -250);
    type.AddAttribute(ExistingInstance{[]() -> Engine::Component* { return instance.Get(); }});
}

Engine::Ref<Scheduler> Scheduler::Instance() {
    if (!instance) {
        auto object = Engine::SceneObject::Create("Scheduler");
        object->SetSurvivesLoads(true);
        instance = object->AddComponent<Scheduler>();
    }
    return instance;
}

Engine::Ref<Scheduler> Scheduler::InstanceIfExist() { return instance; }

void Scheduler::OnAwake() {
    if (!instance) instance = this;
}

void Scheduler::OnEnable() { Listen(Engine::Scene::OnAskedForNext, &Scheduler::TellNext); }

// What is called every frame lets the game rest.
void Scheduler::TellNext(float& seconds) {
    std::lock_guard guard(lock);
    for (auto* list : {&running, &added})
        for (const Task& task : *list) {
            float scale = task->isNeedUnscaledDeltaTime ? 1 : Engine::Time::Scale();
            if (scale > 0 && task->IsWaiting() && !task->isRemoved && (task->interval > 0 || task->autoRemove))
                seconds = std::min(seconds, task->GetRemainingTime() / scale);
        }
}

template <class Change>
int Scheduler::ForEachMatching(const Target& target, const Engine::Action* method, Change change) {
    int count = 0;
    for (auto* list : {&running, &added})
        for (const Task& task : *list)
            if (task->Matches(target, method) && !task->isRemoved) {
                change(*task);
                count++;
            }
    return count;
}

void Scheduler::ScheduleMethod(Target target, Engine::Action method, float interval, bool isNeedUnscaledDeltaTime) {
    std::vector<float> before;
    {
        std::lock_guard guard(lock);
        int found = ForEachMatching(target, &method, [&](SchedulerTask& task) {
            before.push_back(std::exchange(task.interval, interval));
            task.elapsed = 0;
        });
        if (found == 0)
            added.push_back(
                std::make_shared<SchedulerTask>(target, std::move(method), interval, isNeedUnscaledDeltaTime));
    }
    Engine::MainThread::Wake();
    for (float old : before)
        CustomDebug::LogFormat("Scheduler: update interval for method {0} from: {1} to: {2}", "Action", old, interval);
}

IScheduler::Task Scheduler::CallMethodWithDelay(
    Target target, Engine::Action method, float delay, bool isNeedUnscaledDeltaTime) {
    auto task = std::make_shared<SchedulerTask>(target, std::move(method), delay, isNeedUnscaledDeltaTime, true);
    {
        std::lock_guard guard(lock);
        added.push_back(task);
    }
    Engine::MainThread::Wake();
    return task;
}

void Scheduler::Remove(const Target& target, const Engine::Action* method) {
    std::lock_guard guard(lock);
    ForEachMatching(target, method, [this](SchedulerTask& task) { task.isRemoved = hasRemoved = true; });
}
void Scheduler::UnscheduleTask(const Task& task) {
    if (!task) return;
    std::lock_guard guard(lock);
    task->isRemoved = hasRemoved = true;
}

void Scheduler::SetPaused(const Target& target, const Engine::Action* method, bool isPaused) {
    std::lock_guard guard(lock);
    ForEachMatching(target, method, [isPaused](SchedulerTask& task) { task.paused = isPaused; });
}

void Scheduler::Update() {
    float scaled = Engine::Time::Delta(), unscaled = Engine::Time::UnscaledDelta();
    std::vector<Task> gone; // let go outside the lock: what a callback holds may call back in its destructor
    std::unique_lock guard(lock);
    running.insert(running.end(), added.begin(), added.end());
    added.clear();
    if (std::exchange(hasRemoved, false)) {
        auto end =
            std::stable_partition(running.begin(), running.end(), [](const Task& task) { return !task->isRemoved; });
        gone.assign(std::make_move_iterator(end), std::make_move_iterator(running.end()));
        running.erase(end, running.end());
    }
    // Walked without the lock between the calls: only this function changes the running list.
    for (const Task& task : running) {
        if (!task->Advance(task->isNeedUnscaledDeltaTime ? unscaled : scaled)) continue;
        if (task->autoRemove || task->target.IsDestroyed()) task->isRemoved = hasRemoved = true;
        if (task->target.IsDestroyed()) continue;
        guard.unlock();
        Engine::Log::Guard(task->method, "Scheduler");
        guard.lock();
    }
    guard.unlock();
}

}
