#pragma once

#include <chrono>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/Cancellation.h"
#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "engine/core/Object.h"
#include "engine/core/Workers.h"

namespace Engine {

enum class TaskStatus { Running, Succeeded, Failed, Cancelled };

// What a task's holders share. Whoever finishes it first wins.
class TaskState {
public:
    TaskState();
    TaskStatus Status() const;
    std::exception_ptr Error() const;
    int Number() const { return number; }

    // Stores the end, unless there is one already, then runs the continuations. `store` runs under the lock.
    bool Finish(TaskStatus end, std::exception_ptr error = nullptr, const std::function<void()>& store = nullptr);
    // Runs on the thread that finishes the task; at once when it has finished. Its error goes to the log.
    void WhenDone(std::function<void()> continuation);
    // Runs on the main thread when this call comes from there, else on any thread.
    void ResumeHere(std::function<void()> continuation);
    void Wait() const;
    // At the end, when the task has failed.
    static void LogFailure(const std::shared_ptr<TaskState>& state);

private:
    mutable std::mutex lock;
    TaskStatus status = TaskStatus::Running;
    std::exception_ptr error;
    std::vector<std::function<void()>> continuations;
    int number;
};

template <class Value> struct TaskStateOf : TaskState { std::optional<Value> value; };

template <class T> class TaskSource;

// An answer that comes later. Awaiting it resumes on the main thread when the wait began there.
template <class T = void> class [[nodiscard]] Task {
public:
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;
    class promise_type;

    Task() = default;

    bool IsDone() const { return Work()->Status() != TaskStatus::Running; }
    TaskStatus Status() const { return Work()->Status(); }
    bool HasSucceeded() const { return Status() == TaskStatus::Succeeded; }
    std::exception_ptr Error() const { return Work()->Error(); }
    // For log lines.
    int Number() const { return Work()->Number(); }
    // False for a task that was never given work. Whoever asks it or waits for it gets an error.
    explicit operator bool() const { return state != nullptr; }

    // The value of a finished task; its error is thrown. Blocks while the task runs, for ever when that in turn waits
    // for this thread: on the main one, whatever awaits something there.
    T Result() const {
        Work()->Wait();
        if (state->Error()) std::rethrow_exception(state->Error());
        if constexpr (!std::is_void_v<T>) return *state->value;
    }

    // The task goes on without anybody waiting for it. Its error goes to the log.
    void Forget() const {
        if (state) TaskState::LogFailure(state);
    }

    // Calls back with this finished task, however it ended: on the main thread, or on a worker.
    void OnMain(std::function<void(const Task&)> callback) const;
    void OnWorker(std::function<void(const Task&)> callback) const {
        Work()->WhenDone([weak = std::weak_ptr(state), callback = std::move(callback)] {
            Workers::Post([task = Task(weak.lock()), callback] { callback(task); });
        });
    }

    struct Awaiter {
        std::shared_ptr<TaskStateOf<Value>> state;
        bool await_ready() const { return state->Status() != TaskStatus::Running; }
        template <class Promise> void await_suspend(std::coroutine_handle<Promise> waiter) {
            static_assert(
                !requires { waiter.promise().progress; }, "A Routine waits for a task by Until.");
            state->ResumeHere([waiter] { waiter.resume(); });
        }
        T await_resume() const {
            if (state->Error()) std::rethrow_exception(state->Error());
            if constexpr (!std::is_void_v<T>) return *state->value;
        }
    };
    Awaiter operator co_await() const { return {Work()}; }

    static Task From(Value value) {
        Task task(std::make_shared<TaskStateOf<Value>>());
        task.state->Finish(TaskStatus::Succeeded, nullptr, [&] { task.state->value = std::move(value); });
        return task;
    }
    static Task Done() requires std::is_void_v<T> { return From({}); }

private:
    friend class TaskSource<T>;
    explicit Task(std::shared_ptr<TaskStateOf<Value>> state) : state(std::move(state)) {}
    const std::shared_ptr<TaskStateOf<Value>>& Work() const {
        if (!state) ThrowMissingObject(typeid(this));
        return state;
    }
    std::shared_ptr<TaskStateOf<Value>> state;
};

// The other end of a task: whoever holds it finishes the task, once.
template <class T = void> class TaskSource {
public:
    using Value = typename Task<T>::Value;

    Task<T> GetTask() const { return Task<T>(state); }
    bool TrySet(Value value = {}) const {
        return state->Finish(TaskStatus::Succeeded, nullptr, [&] { state->value = std::move(value); });
    }
    bool TrySetError(std::exception_ptr error) const { return state->Finish(TaskStatus::Failed, std::move(error)); }
    bool TryCancel() const {
        return state->Finish(TaskStatus::Cancelled, std::make_exception_ptr(CancelledError("A task was canceled.")));
    }

private:
    std::shared_ptr<TaskStateOf<Value>> state = std::make_shared<TaskStateOf<Value>>();
};

namespace Building {

template <class T> struct TaskPromise {
    TaskSource<T> source;
    std::optional<typename Task<T>::Value> value;
    std::exception_ptr error;

    // Whoever waits goes on when all that the function held has been released.
    struct End {
        bool await_ready() noexcept { return false; }
        template <class Promise> void await_suspend(std::coroutine_handle<Promise> ended) noexcept {
            TaskPromise result = std::move(ended.promise());
            ended.destroy();
            result.Finish();
        }
        void await_resume() noexcept {}
    };
    std::suspend_never initial_suspend() { return {}; }
    End final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }

private:
    void Finish() {
        try {
            if (!error) return void(source.TrySet(std::move(*value)));
            std::rethrow_exception(error);
        } catch (const CancelledError&) {
            source.TryCancel();
        } catch (...) {
            source.TrySetError(std::current_exception());
        }
    }
};

}

template <class T> class Task<T>::promise_type : public Building::TaskPromise<T> {
public:
    Task get_return_object() { return this->source.GetTask(); }
    void return_value(T result) { this->value = std::move(result); }
};

template <> class Task<void>::promise_type : public Building::TaskPromise<void> {
public:
    Task get_return_object() { return source.GetTask(); }
    void return_void() { value.emplace(); }
};

template <class T> void Task<T>::OnMain(std::function<void(const Task&)> callback) const {
    // A task that never ends must not keep itself alive.
    Work()->WhenDone([weak = std::weak_ptr(state), callback = std::move(callback)] {
        MainThread::Run([task = Task(weak.lock()), callback] { callback(task); });
    });
}

namespace Workers {

// Runs a function on a worker and answers with its result.
template <class Function> auto Run(Function function) -> Task<std::invoke_result_t<Function>> {
    using Result = std::invoke_result_t<Function>;
    TaskSource<Result> source;
    Post([source, function = std::move(function)]() mutable {
        try {
            if constexpr (std::is_void_v<Result>) {
                function();
                source.TrySet();
            } else {
                source.TrySet(function());
            }
        } catch (const CancelledError&) {
            source.TryCancel();
        } catch (...) {
            source.TrySetError(std::current_exception());
        }
    });
    return source.GetTask();
}

}

// Ends when all have ended, with every value in order; fails with every error when any has failed.
template <class T> auto WhenAll(std::vector<Task<T>> tasks)
    -> Task<std::conditional_t<std::is_void_v<T>, void, std::vector<typename Task<T>::Value>>> {
    std::vector<typename Task<T>::Value> values;
    std::vector<std::exception_ptr> errors;
    for (const Task<T>& task : tasks) {
        try {
            if constexpr (std::is_void_v<T>)
                co_await task;
            else
                values.push_back(co_await task);
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    }
    if (!errors.empty()) throw AggregateError(std::move(errors));
    if constexpr (!std::is_void_v<T>) co_return values;
}

// Ends after a real time, or as cancelled.
Task<> Delay(std::chrono::milliseconds time, CancellationToken token = {});

}
