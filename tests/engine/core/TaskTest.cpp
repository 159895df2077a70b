/*
 * Exercises tasks, cancellation, logging of unseen failures, the main thread's hand-over and frame
 * routines. Most tests keep a TaskSource open, attach waiters and then complete it by hand, which
 * fixes the order of events without real waiting. Where a worker is involved, the test itself
 * plays the main thread and has to run the posted work. The routines write to one shared string,
 * whose letters show how far each has come.
 */
#include "engine/core/Task.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Routine.h"

using namespace Engine;
using namespace std::chrono_literals;

namespace {

// An error in the source is thrown again at the co_await and so becomes this task's own, which
// makes it a handy waiter for the tests below.
Task<int> Double(Task<int> source) {
    int value = co_await source;
    co_return value * 2;
}

void RunMainUntil(const std::function<bool()>& isDone) {
    // Gives up after 2000 rounds of at least 1 ms each. A failed ASSERT_TRUE leaves only this
    // function, and the calling test goes on.
    for (int i = 0; i < 2000 && !isDone(); i++) {
        MainThread::RunPosted();
        std::this_thread::sleep_for(1ms);
    }
    ASSERT_TRUE(isDone());
}

TEST(TaskTest, WaitsResumeOnTheMainThreadAfterAWorkerFinished) {
    std::thread::id worker, resumed;
    auto run = [&]() -> Task<int> {
        return Workers::Run([&] {
            worker = std::this_thread::get_id();
            return 21;
        });
    };
    Task<int> answer = Double(run());
    answer.OnMain([&](const Task<int>&) { resumed = std::this_thread::get_id(); });
    // Waits for both, since a finished task doesn't mean that its callback has run. A default
    // thread id belongs to no thread and so stands for not yet.
    RunMainUntil([&] { return answer.IsDone() && resumed != std::thread::id(); });
    EXPECT_EQ(answer.Result(), 42);
    EXPECT_NE(worker, std::this_thread::get_id());
    EXPECT_EQ(resumed, std::this_thread::get_id());
}

TEST(TaskTest, ErrorsAndCancellationReachWhoeverWaits) {
    TaskSource<int> source;
    Task<int> waiting = Double(source.GetTask());
    EXPECT_FALSE(waiting.IsDone());
    EXPECT_TRUE(source.TrySetError(std::make_exception_ptr(FormatError("bad"))));
    // The first outcome stays: a later one is refused and changes nothing.
    EXPECT_FALSE(source.TrySet(1));
    EXPECT_EQ(waiting.Status(), TaskStatus::Failed);
    EXPECT_THROW(waiting.Result(), FormatError);

    CancellationSource stop;
    Task<> delay = Delay(10s, stop.Token());
    Task<> both = WhenAll(std::vector{delay, Task<>::Done()});
    stop.Cancel();
    EXPECT_EQ(delay.Status(), TaskStatus::Cancelled);
    // One cancelled task makes the whole group fail with an AggregateError, although the other one
    // was done.
    EXPECT_THROW(both.Result(), AggregateError);
    // A token that is already cancelled ends the delay at once.
    EXPECT_EQ(Delay(10s, stop.Token()).Status(), TaskStatus::Cancelled);
}

TEST(TaskTest, WhatFailsUnseenIsLogged) {
    std::string logged;
    Callback<void(Log::Level, std::string_view)> listener = [&](Log::Level, std::string_view line) {
        logged += std::string(line) + "; ";
    };
    // The listener has a name so that the same one can be taken off below, before the string it
    // writes to goes away.
    Log::OnWritten += listener;
    auto save = [](Task<> start) -> Task<> {
        co_await start;
        throw FormatError("the roof leaks");
    };
    save(Task<>::Done()).Forget();
    TaskSource<> later, cancelled;
    save(later.GetTask()).Forget();
    save(cancelled.GetTask()).Forget();
    // Only the first has failed by now. The second logs its line once its start completes. The
    // third is cancelled at its co_await, never reaches the throw and logs nothing.
    EXPECT_EQ(logged, "task: the roof leaks; ");
    later.TrySet();
    cancelled.TryCancel();
    Log::OnWritten -= listener;
    EXPECT_EQ(logged, "task: the roof leaks; task: the roof leaks; ");
}

TEST(TaskTest, NobodyWaitsForATaskWithoutWork) {
    Task<int> empty;
    EXPECT_THROW(empty.IsDone(), NullReferenceError);
    EXPECT_THROW(empty.Result(), NullReferenceError);
    // Here the error arises inside the coroutine, so it is kept in the returned task and thrown by
    // Result.
    EXPECT_THROW(Double(empty).Result(), NullReferenceError);
    EXPECT_THROW(WhenAll(std::vector{empty}).Result(), AggregateError);
    empty.Forget();
}

TEST(MainThreadTest, AForeignThreadIsLetInWhileTheMainThreadWaits) {
    bool ran = false, wasMain = false;
    std::thread foreign([&] {
        MainThread::RunParked([&] {
            ran = true;
            wasMain = MainThread::IsCurrent();
        });
        EXPECT_FALSE(MainThread::IsCurrent());
    });
    while (!ran) MainThread::LetOthersIn();
    // ran is set before wasMain, so the end of the loop doesn't yet mean that wasMain is written.
    // The join does.
    foreign.join();
    EXPECT_TRUE(wasMain);
}

std::string steps;
Routine Inner() {
    steps += "a";
    co_await NextFrame();
    steps += "b";
}
Routine Outer() {
    co_await Inner();
    steps += "c";
    co_await Seconds(2);
    throw FormatError("end");
}

TEST(RoutineTest, NestedRoutinesRunInsideTheOuterOne) {
    steps.clear();
    Routine routine = Outer();
    // Creating a routine runs none of its body; the first MoveNext does.
    EXPECT_TRUE(steps.empty());
    EXPECT_TRUE(routine.MoveNext());
    EXPECT_EQ(steps, "a");
    EXPECT_TRUE(routine.MoveNext());
    // The second step ends Inner and carries on in Outer without a pause between them, up to the
    // wait of two seconds.
    EXPECT_EQ(steps, "abc");
    EXPECT_EQ(routine.Wait().seconds, 2);
    EXPECT_THROW(routine.MoveNext(), FormatError);
    EXPECT_FALSE(routine.MoveNext());
}

Task<int> Guard(Task<> start, std::shared_ptr<int> lock) {
    // A coroutine's parameters live as long as its frame, but its locals die at co_return. Moving
    // the lock into a local releases it before any waiter is resumed.
    auto held = std::exchange(lock, nullptr);
    co_await start;
    co_return 1;
}

TEST(TaskTest, WhoeverWaitsFindsWhatTheFunctionHeldReleased) {
    auto lock = std::make_shared<int>();
    TaskSource<> start;
    Task<int> answer = Guard(start.GetTask(), lock);
    long holders = 0;
    answer.OnMain([&](const Task<int>&) { holders = lock.use_count(); });
    // One holder is this test, the other the suspended coroutine.
    EXPECT_EQ(lock.use_count(), 2);
    start.TrySet();
    EXPECT_EQ(holders, 1);
    EXPECT_EQ(answer.Result(), 1);
}

TEST(TaskTest, ACallbackThatFailsCostsNoOther) {
    std::string heard, logged;
    Log::OnWritten += [&](Log::Level, std::string_view line) { logged += line; };
    auto listen = [&](auto&& add) {
        add([&] { heard += "1"; });
        add([] { throw FormatError("no oil"); });
        add([&] { heard += "2"; });
    };
    TaskSource<> source;
    // The lambda captures nothing and takes the task as a parameter, because the lambda itself is
    // gone while its coroutine still waits.
    Task<> behind = [](Task<> first) -> Task<> { co_await first; }(source.GetTask());
    CancellationSource stop;
    listen([&](auto call) { source.GetTask().OnMain([=](const Task<>&) { call(); }); });
    listen([&](auto call) { behind.OnMain([=](const Task<>&) { call(); }); });
    listen([&](auto call) { stop.Token().Register(call); });
    source.TrySet();
    stop.Cancel();
    // Each of the three lists gives "12": the middle callback throws, and the one after it is
    // still called.
    EXPECT_EQ(heard, "121212");
    EXPECT_EQ(logged, "task: no oiltask: no oilcancellation: no oil");
}

}
