#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <utility>

namespace Engine {

// What a routine waits for before it goes on.
struct RoutineWait {
    enum class Kind { Frame, EndOfFrame, Seconds, RealSeconds, Until } kind = Kind::Frame;
    float seconds = 0;
    std::function<bool()> until;
};

// Steps over many frames, written as one function: `co_await NextFrame();`. Start it with Component::StartRoutine.
// Awaiting another routine runs it to its end inside this one, even when the other one's object goes meanwhile. Take
// arguments by value.
class [[nodiscard]] Routine {
public:
    // Where the innermost routine stands and what it waits for.
    struct Progress {
        std::coroutine_handle<> innermost;
        RoutineWait wait;
    };

    struct promise_type {
        Progress own;
        Progress* progress = &own;
        std::coroutine_handle<> outer;
        std::exception_ptr error;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() { return {}; }
        struct ReturnToOuter {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) noexcept {
                auto& promise = ended.promise();
                promise.progress->innermost = promise.outer;
                return promise.outer ? promise.outer : std::noop_coroutine();
            }
            void await_resume() noexcept {}
        };
        ReturnToOuter final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }

    explicit operator bool() const { return static_cast<bool>(handle); }
    bool IsDone() const { return !handle || handle.done(); }
    // Runs to the next wait whatever it waits for; false when the routine has ended. Its error is thrown.
    bool MoveNext();
    const RoutineWait& Wait() const { return handle.promise().progress->wait; }

    struct Awaiter {
        std::coroutine_handle<promise_type> inner;
        bool await_ready() const { return !inner || inner.done(); }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> outer) const {
            inner.promise().outer = outer;
            inner.promise().progress = outer.promise().progress;
            inner.promise().progress->innermost = inner;
            return inner;
        }
        void await_resume() const {
            if (inner && inner.promise().error) std::rethrow_exception(inner.promise().error);
        }
    };
    Awaiter operator co_await() const& { return {handle}; }
    Awaiter operator co_await() && { return {handle}; }

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : handle(handle) {}
    std::coroutine_handle<promise_type> handle;
};

struct RoutineWaiter {
    RoutineWait wait;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> waiter) {
        waiter.promise().progress->innermost = waiter;
        waiter.promise().progress->wait = std::move(wait);
    }
    void await_resume() const {}
};

// Goes on in the next frame.
RoutineWaiter NextFrame();
// Goes on after this frame has been drawn.
RoutineWaiter EndOfFrame();
// Goes on after a scaled time, one frame later at the earliest.
RoutineWaiter Seconds(float seconds);
// The same in time that ignores the time scale.
RoutineWaiter RealSeconds(float seconds);
// Asked once a frame: for web requests, loads and anything else that ends on its own.
// Make it in a line of its own, `auto done = Until(…); co_await done;`: GCC 12 destroys what a lambda inside a co_await
// has captured once too often.
RoutineWaiter Until(std::function<bool()> isDone);

}
