#include "framework/general/scheduling/Scheduler.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;
using namespace Engine;

namespace {

class SchedulerTest : public testing::Test {
protected:
    ~SchedulerTest() override { Scene::Clear(); }
    void Count() { calls++; }
    // How many calls each frame of the given lengths brings.
    std::vector<int> CallsIn(std::initializer_list<float> frames) {
        std::vector<int> result;
        for (float frame : frames) {
            calls = 0;
            Scene::Step(frame);
            result.push_back(calls);
        }
        return result;
    }

    int calls = 0;
    Ref<Scheduler> scheduler = Scheduler::Instance();
    Action count = Bind(this, &SchedulerTest::Count);
    using Calls = std::vector<int>;
};

TEST_F(SchedulerTest, CallsOnceAfterADelayOrAgainAndAgain) {
    scheduler->CallMethodWithDelay(this, count, 0);
    scheduler->CallMethodWithDelay(this, count, 0);
    EXPECT_EQ(CallsIn({0, 0}), (Calls{2, 0}));
    scheduler->ScheduleMethod(this, count, 0.5f);
    // Time beyond the interval counts for the next call, one call a frame.
    EXPECT_EQ(CallsIn({0.3f, 0.3f, 0.3f, 0.3f, 1.2f, 0.1f}), (Calls{0, 1, 0, 1, 1, 1}));
}

TEST_F(SchedulerTest, ScheduledAgainItTakesTheNewInterval) {
    LogLines log;
    scheduler->ScheduleMethod(this, count, 1);
    CallsIn({0.9f});
    scheduler->ScheduleMethod(this, count, 2);
    EXPECT_EQ(log.Take(), (Lines{"i:Scheduler: update interval for method Action from: 1 to: 2"}));
    EXPECT_EQ(CallsIn({1, 1}), (Calls{0, 1}));
    scheduler->UnscheduleMethod(this, count);
    scheduler->ScheduleMethod(this, count); // a call that leaves can't be changed any more
    EXPECT_EQ(CallsIn({0.1f, 0.1f}), (Calls{1, 1}));
}

TEST_F(SchedulerTest, PausedCallsKeepTheirTimeAndRemovedOnesNeverCome) {
    scheduler->ScheduleMethod(this, count, 1);
    CallsIn({0.6f});
    scheduler->PauseAllMethodForTarget(this);
    EXPECT_EQ(CallsIn({5}), (Calls{0}));
    scheduler->UnpauseMethod(this, count);
    EXPECT_EQ(CallsIn({0.3f, 0.1f}), (Calls{0, 1}));
    scheduler->UnscheduleAllMethodForTarget(this);
    auto task = scheduler->CallMethodWithDelay(this, count, 0);
    scheduler->UnscheduleTask(task);
    scheduler->CallMethodWithDelay(nullptr, count, 0);
    EXPECT_EQ(CallsIn({1, 1}), (Calls{0, 0}));
}

TEST_F(SchedulerTest, UnscaledCallsIgnoreTheTimeScale) {
    Time::SetScale(0);
    scheduler->CallMethodWithDelay(this, count, 1);
    scheduler->CallMethodWithDelay(this, count, 1, true);
    EXPECT_EQ(CallsIn({1, 1}), (Calls{1, 0}));
    Time::SetScale(1);
    EXPECT_EQ(CallsIn({1}), (Calls{1}));
}

TEST_F(SchedulerTest, OtherThreadsHandWorkToTheMainThread) {
    MainThread::Adopt();
    bool wasOnMain = false;
    std::thread([&] {
        scheduler->CallMethodWithDelay(
            this,
            [&] {
                wasOnMain = MainThread::IsCurrent();
                calls++;
            },
            0);
    }).join();
    EXPECT_EQ(CallsIn({0, 0}), (Calls{1, 0}));
    EXPECT_TRUE(wasOnMain);
}

TEST_F(SchedulerTest, CallsMayScheduleFailAndOutliveNobody) {
    auto object = SceneObject::Create("street");
    scheduler->ScheduleMethod(object, count);
    scheduler->CallMethodWithDelay(
        this,
        [&] {
            scheduler->CallMethodWithDelay(this, count, 0);
            throw std::runtime_error("no oil");
        },
        0);
    scheduler->CallMethodWithDelay(this, count, 0);
    EXPECT_EQ(CallsIn({0, 0}), (Calls{2, 2}));
    Destroy(object);
    EXPECT_EQ(CallsIn({0, 0}), (Calls{0, 0}));
}

TEST_F(SchedulerTest, ARestingGameWakesForItsCalls) {
    static std::atomic<int> woken;
    MainThread::SetWaker([] { woken++; });
    scheduler->ScheduleMethod(this, count);
    CallsIn({0.1f});
    scheduler->CallMethodWithDelay(nullptr, count, 0); // never comes
    CallsIn({0.1f});
    EXPECT_GT(Scene::SecondsToNext(), 1000);
    scheduler->ScheduleMethod(this, count, 0.5f);
    CallsIn({0.1f});
    EXPECT_NEAR(Scene::SecondsToNext(), 0.4f, 1e-4f);
    woken = 0;
    std::thread([&] { scheduler->CallMethodWithDelay(this, count, 0); }).join();
    EXPECT_GT(woken, 0);
    EXPECT_EQ(Scene::SecondsToNext(), 0);
    MainThread::SetWaker(nullptr);
}

struct Post {
    virtual ~Post() = default;
    int height = 3;
};
struct Blinker {
    static inline int blinks = 0;
    void Start() { Scheduler::Instance()->ScheduleMethod(this, Bind(this, &Blinker::Blink)); }
    void Blink() { blinks++; }
    virtual ~Blinker() { Scheduler::Instance()->UnscheduleAllMethodForTarget(this); }
};

// In a destructor an object is no longer what it was, but it still lies where it lay.
TEST_F(SchedulerTest, WhatEndsItsCallsInItsDestructorIsCalledNoMore) {
    struct StreetLamp : Post, Blinker {};
    auto lamp = std::make_unique<StreetLamp>();
    lamp->Start();
    Scene::Step(0.1f);
    lamp.reset();
    Scene::Step(0.1f);
    EXPECT_EQ(Blinker::blinks, 1);
}

}
