#include <gtest/gtest.h>

#include "engine/device/Analytics.h"
#include "engine/device/Application.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/player/statistics/StatsManager.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "ui/screens/ApplicationEvents.h"

using namespace Game;
using namespace Engine;

namespace {

struct StatisticsTest : testing::Test, ApplicationEvents {
    StatisticsTest() { Analytics::OnSent += Bind(this, &StatisticsTest::Hear); }
    ~StatisticsTest() override {
        Scene::Clear();
        DateTime::SetClock(nullptr);
    }
    void Hear(const std::string& name, const Analytics::Parameters& parameters) {
        sent += name + " ";
        last = parameters;
    }
    static void Leave() { Raise(OnApplicationSuspend, true, false, {}); }
    static void Return() { Raise(OnApplicationSuspend, false, false, {}); }

    TemporaryFolder folder;
    DateTime now{2026, 5, 1, 12, 0, 0, 0, DateTimeKind::Utc};
    std::string sent;
    Analytics::Parameters last;
    Ref<StatsManager> manager = Start();
    CommonStatistics& common = manager->CommonStats();
    GameStatistics& game = manager->GameStats();

    Ref<StatsManager> Start() {
        DateTime::SetClock([this] { return now; });
        return StatsManager::Instance();
    }
};

}

TEST_F(StatisticsTest, OnlyTimeInTheForegroundCounts) {
    Scene::Step(10);
    EXPECT_EQ(common.SecondsInGame(), 0);
    Return();
    Scene::Step(30); // the first frame after coming back
    for (int i = 0; i < 119; i++) Scene::Step(1);
    // In another window the player doesn't play.
    Raise(OnApplicationFocused, false);
    Scene::Step(50);
    Raise(OnApplicationFocused, true);
    Leave();
    Scene::Step(100);
    EXPECT_EQ(common.SecondsInGame(), 119);
    EXPECT_EQ(common.MinutesInGame(), 1);
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetFloat("minutes_in_game"), 119);
}

TEST_F(StatisticsTest, HintsStartWithTheGroupsNumberAndNeverFallBelowNone) {
    int heard = 0;
    Callback<void(int)> listener([&](int) { heard++; });
    CommonStatistics::OnHintsCountUpdated += listener;
    EXPECT_EQ(common.HintsCount(), 3);
    common.SetHintsCount(3);
    EXPECT_EQ(heard, 0);
    EXPECT_FALSE(common.TryChangeHintsCount("help_button", -4));
    EXPECT_EQ(sent, "");
    EXPECT_TRUE(common.TryChangeHintsCount("help_button", -3));
    EXPECT_EQ(sent, "booster_used ");
    EXPECT_EQ(last["source"], "tutorial");
    EXPECT_TRUE(common.TryChangeHintsCount("offer_count", 2));
    EXPECT_EQ(last["booster_count"], "2");
    EXPECT_EQ(common.HintsCount(), 2);
    EXPECT_EQ(heard, 2);
    CommonStatistics::OnHintsCountUpdated -= listener;
}

TEST_F(StatisticsTest, DaysCountFromTheLastThatWasCounted) {
    std::string days;
    Callback<void(int)> listener([&](int count) { days += std::to_string(count) + " "; });
    CommonStatistics::OnDaysPassed += listener;
    for (int hours : {0, 20, 20, 5, 75}) {
        now = now + TimeSpan::FromHours(hours);
        Return();
    }
    EXPECT_EQ(days, "1 3 ");
    CommonStatistics::OnDaysPassed -= listener;
    EXPECT_TRUE(common.IsNeedSendRetentionEvents);
    EXPECT_EQ(common.CurrentDayReturnCount, 1);
}

TEST_F(StatisticsTest, EventsCarryWhatTheyTellAndStayAtHomeInDebugBuilds) {
    game.SetCompletedArtworks(4);
    game.SetSessionsCount(7);
    EXPECT_EQ(sent, "session_start ");
    EXPECT_EQ(last["session_number"], "7");
    AnalyticsStatistics::currentPicture = {"Fox", "Animals"};
    StatsManager::Instance()->AnalyticsStats().TrackFragment("fragment_choose", 2);
    EXPECT_EQ(last,
        (Analytics::Parameters{{"collection_id", "Animals"}, {"fragment_id", "2"}, {"minutes_in_game", "0"},
            {"picture_number", "4"}, {"picture_type", "Fox"}, {"session_number", "7"}}));
    game.LastRateUsDate = 90;
    StatsManager::Instance()->AnalyticsStats().Track("kept_value", {{"date", game.LastRateUsDate}});
    EXPECT_EQ(last["date"], "90");
    Application::SetDebugBuild(true);
    sent.clear();
    game.SetSessionsCount(8);
    EXPECT_EQ(sent, "");
}

TEST_F(StatisticsTest, AValueGivenToAnotherIsKeptUnderItsOwnKey) {
    Preference<int> lamps{"lamps"}, candles{"candles"};
    lamps = 1;
    candles = 5;
    lamps = candles;
    EXPECT_EQ(Preferences::GetInt("lamps"), 5);
    lamps = 7;
    EXPECT_EQ(candles, 5);
}

TEST_F(StatisticsTest, AClockTooFarAheadOfTheServersIsFoundOut) {
    common.SetCheatedTime(TimeSpan::FromMinutes(5));
    EXPECT_EQ(common.CurrentTimeState, TimeState::Normal);
    common.SetCheatedTime(TimeSpan::FromSeconds(301));
    EXPECT_EQ(common.CurrentTimeState, TimeState::Cheated);
    common.SetCheatedTime(TimeSpan::FromHours(-10));
    EXPECT_EQ(common.CurrentTimeState, TimeState::Normal);
}

TEST_F(StatisticsTest, EveryAnswerOfTheTimeServerEndsTheCheck) {
    struct Case {
        int status;
        std::string answer;
        TimeState state;
    };
    const std::vector<Case> cases = {
        {200, "\"2026-05-01T11:50:00.000Z\"", TimeState::Cheated},
        {200, "", TimeState::Undefined},
        {200, "\"2026-05-01T12:10:00.000Z\"", TimeState::Normal},
        {200, "\"yesterday\"", TimeState::Undefined},
        {200, "{\"time\": ", TimeState::Undefined},
        {200, "null", TimeState::Undefined},
        {500, "<html>", TimeState::Undefined},
    };
    const Case* current = nullptr;
    std::atomic<bool> isAsleep = false;
    LocalServer server;
    server->Get("/v1/info/time", [&](const httplib::Request&, httplib::Response& reply) {
        while (isAsleep) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        reply.status = current->status;
        reply.set_content(current->answer, "application/json");
    });
    server.Start();
    Scene::Step(0.001f); // the check at the start finds no server
    setenv("FACETS_SERVER_API", server.Address().c_str(), 1);
    int received = 0;
    Callback<void()> listener([&] { received++; });
    CommonStatistics::WasServerTimeReceived += listener;
    for (const Case& each : cases) {
        current = &each;
        received = 0;
        manager->StartRoutine(common.CheckServerTime());
        EXPECT_FALSE(common.WasServerInfoReceived());
        for (int i = 0; i < 5000 && received == 0; i++) {
            Scene::Step(0.001f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(received, 1) << each.answer;
        EXPECT_EQ(common.CurrentTimeState, each.state) << each.answer;
    }
    isAsleep = true;
    received = 0;
    manager->StartRoutine(common.CheckServerTime());
    Scene::Step(29);
    EXPECT_EQ(received, 0);
    Scene::Step(2);
    EXPECT_EQ(received, 1);
    isAsleep = false;
    CommonStatistics::WasServerTimeReceived -= listener;
    unsetenv("FACETS_SERVER_API");
}

TEST_F(StatisticsTest, TimeInTheBackgroundMakesNobodyACheater) {
    LocalServer server;
    server->Get("/v1/info/time", [&](const httplib::Request&, httplib::Response& reply) {
        reply.set_content("\"2026-05-01T12:00:00.000Z\"", "application/json");
    });
    server.Start();
    Scene::Step(0.001f); // the check at the start finds no server
    setenv("FACETS_SERVER_API", server.Address().c_str(), 1);
    Leave();
    std::this_thread::sleep_for(std::chrono::milliseconds(100)); // the answer comes while no frame runs
    now = now + TimeSpan::FromHours(1);
    for (int i = 0; i < 5000 && !common.WasServerInfoReceived(); i++) {
        Scene::Step(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(common.CurrentTimeState, TimeState::Normal);
    unsetenv("FACETS_SERVER_API");
}
