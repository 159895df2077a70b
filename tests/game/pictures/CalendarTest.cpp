#include "game/pictures/Calendar.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <set>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "tests/framework/general/LogLines.h"

using namespace Game;
using namespace Engine;

namespace {

class CalendarTest : public testing::Test {
protected:
    CalendarTest() {
        DateTime::SetClock([this] { return now; });
    }
    ~CalendarTest() override { DateTime::SetClock({}); }

    // The pictures of all days that are known on a day, by date.
    std::map<std::string, std::string> Read(
        Ref<CalendarSettings> settings, std::vector<DateTime> days, DateTime cameOn = DateTime::Minimum()) {
        Calendar::Pictures pictures;
        for (const auto& turns : settings->AllTurns())
            for (const auto& name : turns.pictures) pictures[name] = std::make_shared<Artwork>(name);
        for (const auto& feast : settings->Feasts()) pictures[feast.picture] = std::make_shared<Artwork>(feast.picture);
        Calendar calendar(settings, pictures, Make<GalleryTag>(), cameOn);
        std::map<std::string, std::string> known;
        for (DateTime day : days) {
            now = day;
            for (const auto& month : calendar.NewMonths()) {
                int date = 0;
                for (const auto& picture : month.artworkCollection->Artworks())
                    known[fmt::format("{} {:02}", month.artworkCollection->Name(), ++date)] = picture->Name();
            }
        }
        return known;
    }
    static Ref<CalendarSettings> Settings(const std::string& text) {
        auto settings = Make<CalendarSettings>();
        Json::Fill(*settings, JsonNode::Parse(text));
        return settings;
    }

    DateTime now;
};

}

// What is drawn later stands in a group with its own "since", or players find other pictures on days they know.
TEST_F(CalendarTest, TheMakersHaveLeftThePastAlone) {
    auto days = Read(Ref(Resources::Load<CalendarSettings>("Settings/Calendar")), {DateTime(2026, 12, 28)});
    for (auto [day, picture] :
        {std::pair("November2026 01", "Cactus"), {"November2026 27", "Parrot"}, {"November2026 28", "Cactus"},
            {"December2026 23", "Camper"}, {"December2026 26", "Teapot"}, {"December2026 27", "Parrot"},
            {"December2026 28", "Compass"}, {"December2026 30", "Drum"}, {"January2027 03", "Koala"}})
        EXPECT_EQ(days[day], picture) << day;
}

// November's pictures hang in December again. Who knows that month finds it as it was, and nobody else sees it.
TEST_F(CalendarTest, SomebodyNewFindsNoPictureTwice) {
    Ref settings = Resources::Load<CalendarSettings>("Settings/Calendar");
    for (DateTime first : {DateTime(2026, 12, 29), DateTime(2027, 1, 4)}) {
        EXPECT_TRUE(Read(settings, {first}, DateTime(2026, 12, 28)).contains("November2026 01"));
        auto days = Read(settings, {first}, first);
        EXPECT_FALSE(days.contains("November2026 30"));
        std::set<std::string> pictures;
        for (const auto& [day, picture] : days)
            EXPECT_TRUE(day.starts_with("February") || pictures.insert(picture).second) << picture << " on " << day;
        EXPECT_EQ(pictures.size(), 62u);
    }
}

TEST_F(CalendarTest, AGroupWithoutPicturesHasNoDays) {
    auto days =
        Read(Settings(R"({"turns": [{"since": "2026-11-01"}, {"since": "2026-12-12", "pictures": ["A", "B"]}]})"),
            {{2026, 12, 12}});
    EXPECT_EQ(days["November2026 01"] + days["November2026 02"] + days["December2026 12"], "ABB");
    EXPECT_TRUE(Read(Settings(R"({"turns": [{"since": "2026-11-01"}]})"), {{2026, 12, 12}}).empty());
}

TEST_F(CalendarTest, ADayThatHasPassedKeepsItsPicture) {
    const std::string old = R"({"turns": [{"since": "2026-11-01", "pictures": ["A", "B", "C", "D", "E"]}])",
                      grown = R"({"turns": [{"since": "2026-11-01", "pictures": ["A", "B", "C", "D", "E"]},
        {"since": "2026-12-12", "pictures": ["F", "G"]}], "feasts": [{"since": "2026-12-12", "date": "12-24",
        "picture": "Tree"}, {"since": "2026-12-12", "date": "11-30", "picture": "Late"},
        {"since": "2026-12-12", "date": "Easter", "picture": "Egg"}]})";
    auto before = Read(Settings(old + "}"), {{2026, 12, 12}}),
         after = Read(Settings(grown), {{2026, 12, 12}, {2027, 11, 30}});
    for (const auto& [day, picture] : before) {
        if (!day.starts_with("November") && day >= "December2026 12") continue; // still to come
        EXPECT_EQ(after[day], picture) << day;
    }
    // The new ones come first, and then take turns with the others.
    std::string days;
    for (int day = 12; day <= 25; day++) days += after[fmt::format("December2026 {}", day)];
    EXPECT_EQ(days, "FGBCDEAFGBCDTreeE");
    EXPECT_EQ(after["November2026 30"], "E");
    EXPECT_EQ(after["November2027 30"], "Late");
    EXPECT_EQ(after["March2027 28"], "Egg");
    EXPECT_EQ(Read(Settings(grown), {{2038, 4, 1}})["April2038 25"], "Egg");
    // Whoever comes later sees the same days.
    auto later = Read(Settings(grown), {{2027, 11, 30}});
    for (const auto& [day, picture] : later) EXPECT_EQ(after[day], picture) << day;
}

TEST_F(CalendarTest, AGroupMayEndAndAnotherHaveTheSundays) {
    auto days = Read(Settings(R"({"turns": [{"since": "2026-11-01", "until": "2026-12-16", "pictures": ["A", "B", "C"]},
        {"since": "2026-12-16", "pictures": ["D", "E"]},
        {"since": "2026-12-16", "until": "2026-12-30", "isForSundays": true, "pictures": ["X", "Y", "Z"]}],
        "feasts": [{"since": "2026-12-16", "date": "12-21", "picture": "Tree"}]})"),
        {{2026, 12, 16}});
    std::string shown;
    for (int day = 12; day <= 30; day++) shown += days[fmt::format("December2026 {}", day)];
    EXPECT_EQ(shown, "CABCDEDEXTreeDEDEDYEDE"); // the 13th is a Sunday, too
    EXPECT_EQ(days["January2027 03"], "E");
}

TEST_F(CalendarTest, AMisspeltPictureOrDayIsNamed) {
    LogLines log;
    Calendar(Settings(R"({"turns": [{"since": "2026-01-01", "pictures": ["Fox", "Oul"]}], "feasts": [
        {"since": "2026-01-01", "date": "13-24", "picture": "Fox"},
        {"since": "2026-01-01", "date": "02-29", "picture": "Fox"}]})"),
        {{"Fox", std::make_shared<Artwork>("Fox")}}, Make<GalleryTag>(), now);
    EXPECT_EQ(log.Take(),
        (std::vector<std::string>{"w:The calendar knows no picture 'Oul'; another one takes its days.",
            "w:The calendar knows no day '13-24' for Fox."}));
}
