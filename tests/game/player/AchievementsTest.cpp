#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {
struct AchievementsTest : GameTest {};
}

TEST_F(AchievementsTest, DaysCountTowardsAnAchievementWhileTheyFollowEachOther) {
    DateTime now(2026, 12, 1, 9, 0, 0, 0, DateTimeKind::Utc);
    DateTime::SetClock([&] { return now; });
    auto manager = AchievementsManager::Instance();
    auto come = [&](int hoursLater, bool isNewStart = true) {
        now = now + TimeSpan::FromHours(hoursLater);
        if (isNewStart) manager->Initialize();
        manager->ApplyProgress(AchievementCategory::Daily);
        for (const auto& data : manager->AchievementDatas())
            if (data->CachedAchievement().id == "Days") return std::pair(data->CurrentProgress(), data->CurrentState());
        return std::pair(-1, -1);
    };
    EXPECT_EQ(come(0), std::pair(1, 0));
    EXPECT_EQ(come(1), std::pair(1, 0)); // the game was killed before it had noted the day elsewhere
    EXPECT_EQ(come(121), std::pair(1, 0));
    EXPECT_EQ(come(119), std::pair(2, 1)); // early on a Monday, and late on Friday
    EXPECT_EQ(come(24), std::pair(3, 1));
    EXPECT_EQ(come(121), std::pair(1, 1)); // what was reached stays
    // A window that stayed open while the machine slept is no better than a new start.
    EXPECT_EQ(come(24, false), std::pair(2, 1));
    EXPECT_EQ(come(121, false), std::pair(1, 1));
    DateTime::SetClock({});
}

TEST_F(AchievementsTest, ARecordKeepsItsAchievementWhereverThatWasMade) {
    auto makeLamps = [] {
        Achievement lamps;
        lamps.id = "Lamps";
        lamps.achievementStates = {{.targetProgress = 3}, {.targetProgress = 10}};
        return AchievementData::Load(lamps);
    };
    auto data = makeLamps();
    for (int lit = 1; lit <= 10; lit++) {
        data->SetCurrentProgress(lit);
        EXPECT_EQ(data->CurrentState(), (lit >= 3) + (lit >= 10)) << lit;
    }
    EXPECT_TRUE(data->IsFullyCompleted());
    EXPECT_EQ(data->CachedAchievement().id, "Lamps");
}
