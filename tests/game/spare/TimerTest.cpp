#include "game/spare/Timer.h"

#include <gtest/gtest.h>

#include "tests/LastWish.h"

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

TEST(TimerTest, HoursAreCountedAsExactlyAsSeconds) {
    constexpr int hours = 8, framesPerSecond = 60;
    auto timer = Timer::Create(2 * hours * 3600);
    timer->Start();
    for (int frame = 0; frame < hours * 3600 * framesPerSecond; frame++) timer->Update(1.0f / framesPerSecond);
    EXPECT_NEAR(timer->CurrentTime(), hours * 3600, 1);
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

TEST(TimerTest, WhoeverItCallsMayChangeItAndLetGoOfIt) {
    auto timer = Timer::Create(1);
    std::string heard;
    auto note = [&](const char* word) { return [&heard, word](Timer&) { heard += word; }; };
    timer->AddEvent("first", 0, [&](Timer& own) {
        heard += "first ";
        own.RemoveEvent("first");
        own.RemoveEvent("second");
        for (int i = 0; i < 20; i++) own.AddEvent("new " + std::to_string(i), 0.5f, note("."));
    });
    timer->AddEvent("second", 0, note("never "));
    timer->AddEvent("third", 0, note("third "));
    timer->Start();
    timer->Update(0.1f);
    timer->Update(0.5f);
    EXPECT_EQ(std::exchange(heard, {}), "first third ....................");

    for (auto tick : {&Timer::Update, &Timer::LoopUpdate})
        for (int caller = 0; caller < 4; caller++) {
            timer = Timer::Create(1, true);
            auto end = [&](Timer&) { timer.reset(); };
            if (caller == 0) timer->OnUpdate += [&](Timer&, float) { timer.reset(); };
            if (caller == 1) timer->AddEvent("event", 0, end);
            if (caller == 2) timer->OnFinished += end;
            timer->AddEvent("last", 1, note(""));
            timer->Start(end);
            for (int i = 0; i < 3 && timer; i++) (timer.get()->*tick)(1.5f);
            EXPECT_EQ(!timer, caller < 3 || tick == &Timer::Update) << caller;
        }
}

// Whoever stops it hears no more of it, and neither does anybody else.
TEST(TimerTest, AStoppedTimerCallsNobody) {
    for (auto tick : {&Timer::Update, &Timer::LoopUpdate})
        for (int caller = 0; caller < 3; caller++) {
            auto timer = Timer::Create(1);
            std::string heard;
            auto stop = [&](Timer& own) {
                heard += "stop ";
                own.Stop();
            };
            if (caller == 0) timer->OnUpdate += [&](Timer& own, float) { stop(own); };
            if (caller == 1) timer->AddEvent("first", 0, stop);
            if (caller == 2) timer->OnFinished += stop;
            if (caller < 2) timer->AddEvent("second", 0, [&](Timer&) { heard += "event "; });
            if (caller < 2) timer->OnFinished += [&](Timer&) { heard += "end "; };
            timer->Start();
            for (float seconds : {caller == 2 ? 3.0f : 0.5f, 3.0f, 3.0f}) (timer.get()->*tick)(seconds);
            EXPECT_EQ(heard, "stop ") << caller;
            EXPECT_FALSE(timer->IsStarted());
        }
}

// Whoever pauses it loses nothing.
TEST(TimerTest, APausedTimerTellsTheRestOfItsTick) {
    auto timer = Timer::Create(1);
    std::string heard;
    timer->AddEvent("pause", 1, [&](Timer& own) {
        heard += "pause ";
        own.Pause();
    });
    timer->OnFinished += [&](Timer&) { heard += "end "; };
    timer->Start();
    timer->LoopUpdate(1.1f);
    timer->LoopUpdate(5);
    EXPECT_EQ(heard, "pause end ");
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

// Its own events start it anew, pause or stop it, in both kinds of ticks.
template <void (Timer::*Tick)(float)> struct RestlessTimer {
    std::unique_ptr<Timer> timer = Timer::Create(1);
    std::string heard;
    std::mt19937* chance = nullptr; // once it has its last wish, nobody disturbs it

    RestlessTimer() {
        int number = 0;
        for (float time : {0.0f, 0.2f, 0.6f, 0.6f, 1.0f}) {
            std::string name = std::to_string(number++);
            timer->AddEvent(name, time, [this, name](Timer&) { Disturb(name); });
        }
        timer->OnFinished += [this](Timer&) { Disturb("end"); };
    }
    void Disturb(const std::string& name) {
        heard += name + " ";
        switch (chance ? (*chance)() % 12 : 12) {
        case 0: timer->Restart(); break;
        case 1: timer->Pause(); break;
        case 2: timer->Stop(); break;
        }
    }
    void Live(std::mt19937& random) {
        chance = &random;
        switch (random() % 8) {
        case 0: timer->Start(); break;
        case 1: timer->Resume(); break;
        case 2: timer->Pause(); break;
        default: (timer.get()->*Tick)(static_cast<float>(random() % 20) / 10);
        }
        chance = nullptr;
    }
    void Wish() {
        heard.clear();
        timer->Restart();
    }
    std::string Outcome() {
        for (int i = 0; i < 24; i++) (timer.get()->*Tick)(0.1f);
        return heard;
    }
};

TEST(TimerTest, TheLastWishCounts) {
    ExpectTheLastWishCounts<RestlessTimer<&Timer::Update>>();
    ExpectTheLastWishCounts<RestlessTimer<&Timer::LoopUpdate>>();
}

TEST(TimerTest, AnEventMayStartItsTimerAnewOrPauseIt) {
    auto timer = Timer::Create(1);
    std::string heard;
    bool isAnew = false;
    timer->AddEvent("first", 0.5f, [&](Timer& own) {
        heard += "first ";
        if (!std::exchange(isAnew, true)) own.Restart();
    });
    timer->AddEvent("second", 0.5f, [&](Timer&) { heard += "second "; });
    timer->Start();
    timer->Update(0.5f);
    EXPECT_EQ(heard, "first ");
    timer->Update(0.5f);
    EXPECT_EQ(heard, "first first second ");

    timer->OnFinished += [&](Timer& own) { own.Pause(); };
    timer->Restart();
    heard.clear();
    for (float tick : {0.6f, 0.6f, 0.6f}) {
        timer->LoopUpdate(tick);
        timer->Resume();
    }
    EXPECT_EQ(heard, "first second first second ");
}
