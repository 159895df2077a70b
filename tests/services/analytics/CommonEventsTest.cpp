#include "services/analytics/CommonEvents.h"

#include "engine/core/Time.h"
#include "engine/scene/Lifecycle.h"
#include "tests/services/ads/Advertising.h"

namespace Modules::Analytics {

using Engine::DateTime;
using CommonEventsTest = Advertising::AdvertisingTest;

TEST_F(CommonEventsTest, OptionalParametersNeverReplaceTheEventsOwn) {
    CommonEvents::SendLevelFinish(4, 90, CommonEvents::LevelResult::Exit, "fox", {{"time", "1"}, {"pieces", "60"}});
    EXPECT_EQ(analytics->events, Lines{"level_finish level_id=fox level_number=4 pieces=60 status=Exit time=90"});
}

TEST_F(CommonEventsTest, ReturningPlayersAreReportedOnTwoDays) {
    // When a run begins, after the first one at 23:00, and what it reports.
    const std::pair<double, Lines> runs[] = {{0, {"session_start"}}, {3.5, {"session_start"}},
        {4, {"retention_1", "session_start"}}, {9, {"session_start"}}, {26, {"retention_2", "session_start"}},
        {50, {"session_start"}}};
    now = DateTime(2026, 12, 24, 23, 0, 0, 0, Engine::DateTimeKind::Local).ToUniversal();
    DateTime first = now;
    for (const auto& [hours, events] : runs) {
        now = first + Engine::TimeSpan::FromHours(hours);
        CommonGameAnalyticsTracker::Initialize();
        EXPECT_EQ(std::exchange(analytics->events, {}), events) << hours;
    }
}

TEST_F(CommonEventsTest, SessionsEndInTheBackground) {
    Engine::Time::DriveRealtimeByFrames(true);
    CommonGameAnalyticsTracker::Initialize();
    analytics->events.clear();
    for (int i = 0; i < 10; i++) Engine::Scene::Step(1.29f);
    Engine::Lifecycle::GoToBackground();
    EXPECT_EQ(std::exchange(analytics->events, {}), Lines{"session_finish time=12"});
    Engine::Lifecycle::Return();
    Answer();
    EXPECT_EQ(analytics->events, Lines{"session_start"});
}

}
