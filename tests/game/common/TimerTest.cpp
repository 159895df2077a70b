#include "game/common/Timer.h"

#include <gtest/gtest.h>

using Game::Timer;

TEST(TimerTest, TellsItsEndOneTickLate) {
    auto timer = Timer::Create(1);
    int ends = 0, updates = 0;
    std::string heard;
    timer->OnUpdate += [&](Timer&, float) { updates++; };
    timer->AddEvent("start", 0, [&](Timer&) { heard += "start "; });
    timer->AddEvent("half", 0.5f, [&](Timer&) { heard += "half "; });
    timer->AddEvent("late", 2, [&](Timer&) { heard += "never "; });
    timer->Start([&](Timer&) { ends++; });
    timer->Start([&](Timer&) { ends += 100; }); // runs already
    timer->Update(0.25f);
    EXPECT_EQ(heard, "start ");
    timer->Pause();
    timer->Update(5);
    timer->Resume();
    timer->Update(1);
    EXPECT_EQ(heard, "start half ");
    EXPECT_EQ(ends, 0);
    timer->Update(0.01f);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(updates, 2);
    EXPECT_TRUE(timer->IsFinished());
    EXPECT_FALSE(Timer::Create(-1));
}

TEST(TimerTest, ItsLastCallMayStartItAnewWithAnotherOne) {
    auto timer = Timer::Create(0, false, true);
    std::string heard;
    timer->Start([&](Timer& ended) {
        heard += "first ";
        ended.Start([&](Timer&) { heard += "second "; });
    });
    for (int i = 0; i < 6; i++) timer->Update(1);
    EXPECT_EQ(heard, "first second ");
}

TEST(TimerTest, ALoopCountsEveryRunItHasPassed) {
    auto timer = Timer::Create(1);
    int loops = 0;
    timer->OnFinished += [&](Timer&) { loops++; };
    timer->Start();
    timer->LoopUpdate(0.9f);
    EXPECT_EQ(loops, 0);
    timer->LoopUpdate(2.3f);
    EXPECT_EQ(loops, 3);
    EXPECT_EQ(timer->LoopCount(), 3);
    EXPECT_NEAR(timer->LoopCurrentT(), 0.2f, 1e-5);
    EXPECT_EQ(Timer::GetTimeHHMMSS(3723), "01:02:03");
}
