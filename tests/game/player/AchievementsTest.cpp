#include "engine/core/Json.h"
#include "game/player/statistics/CommonStatistics.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct AchievementsTest : GameTest {
    AchievementsTest() {
        DateTime::SetClock([this] { return now; });
    }
    ~AchievementsTest() override { DateTime::SetClock({}); }

    // The program starts and finds these achievements.
    static void Start(const std::string& achievements) {
        auto settings = Make<Achievements>();
        Json::Fill(*settings, JsonNode::Parse(R"({"achievements": [)" + achievements + "]}"));
        auto manager = AchievementsManager::Instance();
        void* field = TypeOf<AchievementsManager>().FindField("achievements")->In(manager.Get());
        *static_cast<Ref<Achievements>*>(field) = settings;
        manager->Initialize();
    }
    // Steps and stages of the first one.
    static std::pair<int, int> Reached() {
        const AchievementData& data = *AchievementsManager::Instance()->AchievementDatas().front();
        return {data.CurrentProgress(), data.CurrentState()};
    }

    DateTime now{2026, 12, 1, 9, 0, 0, 0, DateTimeKind::Utc};
};

}

TEST_F(AchievementsTest, DaysCountTowardsAnAchievementWhileTheyFollowEachOther) {
    const char* days = R"({"id": "Days", "category": "Daily", "targetTime": 72, "achievementStates": [
        {"targetProgress": 2}, {"targetProgress": 7}]})";
    auto come = [&](int hoursLater, bool isNewStart = true) {
        now = now + TimeSpan::FromHours(hoursLater);
        if (isNewStart) Start(days);
        AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Daily);
        return Reached();
    };
    EXPECT_EQ(come(0), std::pair(1, 0));
    EXPECT_EQ(come(1), std::pair(1, 0)); // the game was killed before it had noted the day elsewhere
    EXPECT_EQ(come(73), std::pair(1, 0));
    EXPECT_EQ(come(71), std::pair(2, 1)); // early on a Monday, and late on Wednesday
    EXPECT_EQ(come(24), std::pair(3, 1));
    EXPECT_EQ(come(73), std::pair(1, 1)); // what was reached stays
    // A window that stayed open while the machine slept is no better than a new start.
    EXPECT_EQ(come(24, false), std::pair(2, 1));
    EXPECT_EQ(come(73, false), std::pair(1, 1));
}

// Players of an earlier version have finished it for good, as far as they knew.
TEST_F(AchievementsTest, AStageThatIsAddedLaterCountsOnFromWhatThePlayerHas) {
    auto days = [](const std::string& more) {
        return R"({"id": "Days", "category": "Daily", "targetTime": 72, "achievementStates": [
            {"targetProgress": 1}, {"targetProgress": 2})" +
            more + "]}";
    };
    Start(days(""));
    for (int day = 0; day < 4; day++, now = now.AddDays(1))
        AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Daily);
    EXPECT_EQ(Reached(), std::pair(2, 2));
    now = now.AddDays(30); // on which nothing was counted
    Start(days(R"(, {"targetProgress": 4}, {"targetProgress": 9})"));
    EXPECT_EQ(Reached(), std::pair(2, 2));
    for (int day = 0; day < 2; day++, now = now.AddDays(1))
        AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Daily);
    EXPECT_EQ(Reached(), std::pair(4, 3));
}

// What is known from elsewhere counts in full, also what came after the last stage of that time.
TEST_F(AchievementsTest, HelpAndPiecesAreKnownFromElsewhere) {
    CommonStats().SetTotalHintsUsed(12);
    Start(R"({"id": "Boosters", "category": "Booster", "achievementStates": [
        {"targetProgress": 2}, {"targetProgress": 9}, {"targetProgress": 20}]})");
    EXPECT_EQ(Reached(), std::pair(12, 2));
    Start(R"({"id": "Pieces", "category": "Polygon", "achievementStates": [
        {"targetProgress": 5}, {"targetProgress": 100}]})");
    for (std::string name : {"Fox", "Owl"}) {
        Artwork picture(name);
        SerializedStateData::Create(picture)->History = {1, 2, 3, 4, 5, 6};
    }
    GalleryManager::Instance()->CheckCategoriesAchievement();
    EXPECT_EQ(Reached(), std::pair(12, 1));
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
