/*
 * Holds the shared end of a task: status, error and continuations change together under one lock.
 * Finish takes the waiting continuations out and runs them, while WhenDone runs late ones itself;
 * waiting, resuming and failure logging are all built on WhenDone.
 */
#include "engine/core/Task.h"

#include <condition_variable>

#include "engine/core/Log.h"

namespace Engine {

namespace {
std::atomic<int> lastNumber = 0;
}

TaskState::TaskState() : number(++lastNumber) {}

TaskStatus TaskState::Status() const {
    std::lock_guard guard(lock);
    return status;
}

std::exception_ptr TaskState::Error() const {
    std::lock_guard guard(lock);
    return error;
}

bool TaskState::Finish(TaskStatus end, std::exception_ptr endError, const std::function<void()>& store) {
    // Run after the lock is released, since a continuation may ask this same state for its status
    // or error.
    std::vector<std::function<void()>> due;
    {
        std::lock_guard guard(lock);
        if (status != TaskStatus::Running) return false;
        // Before the status changes, so nobody who sees the end can miss the value.
        if (store) store();
        error = std::move(endError);
        status = end;
        due.swap(continuations);
    }
    for (const auto& continuation : due) Log::Guard(continuation, "task");
    return true;
}

void TaskState::WhenDone(std::function<void()> continuation) {
    {
        // Checking and adding under one lock keeps a continuation from slipping in after Finish
        // has emptied the list.
        std::lock_guard guard(lock);
        if (status == TaskStatus::Running) return continuations.push_back(std::move(continuation));
    }
    Log::Guard(continuation, "task");
}

void TaskState::ResumeHere(std::function<void()> continuation) {
    if (!MainThread::IsCurrent()) return WhenDone(std::move(continuation));
    WhenDone([continuation = std::move(continuation)] { MainThread::Run(continuation); });
}

void TaskState::Wait() const {
    if (Status() != TaskStatus::Running) return;
    struct Signal {
        std::mutex lock;
        std::condition_variable changed;
        bool isDone = false;
    };
    // Shared, because the finishing thread may still be unlocking the mutex when the waiter has
    // returned.
    auto signal = std::make_shared<Signal>();
    const_cast<TaskState*>(this)->WhenDone([signal] {
        std::lock_guard guard(signal->lock);
        signal->isDone = true;
        signal->changed.notify_all();
    });
    std::unique_lock guard(signal->lock);
    signal->changed.wait(guard, [&] { return signal->isDone; });
}

void TaskState::LogFailure(const std::shared_ptr<TaskState>& state) {
    // A strong pointer would make the state own itself through its continuation.
    state->WhenDone([weak = std::weak_ptr(state)] {
        auto ended = weak.lock();
        if (ended && ended->Status() == TaskStatus::Failed) Log::Exception(ended->Error(), "task");
    });
}

Task<> Delay(std::chrono::milliseconds time, CancellationToken token) {
    TaskSource<> source;
    // Token and timer race; the later one finds the task finished and changes nothing.
    int registration = token.Register([source] { source.TryCancel(); });
    Workers::After(time, [source, token, registration] {
        token.Unregister(registration);
        source.TrySet();
    });
    return source.GetTask();
}

}
