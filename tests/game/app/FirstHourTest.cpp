// A model of a person plays the first hour from the first start.
#include <gtest/gtest.h>

#include "engine/device/Analytics.h"
#include "game/app/Program.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/game/app/Person.h"

using namespace Game;

TEST(FirstHourTest, IsFullOfFinishedPictures) {
    TemporaryFolder folder;
    Person person;
    ASSERT_TRUE(Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.25f}));
    Engine::Analytics::SetEnabled(true);
    person.PlayUntil(15);
    float secondsBetweenPleasures = 15 * 60 / static_cast<float>(person.pleasures);
    EXPECT_LE(secondsBetweenPleasures, 25);
    person.PlayUntil(60);
    int offers = person.offers["offer_count"] + person.offers["offer_time"];
    std::cout << person.pieces << " pieces, " << person.pictures << " pictures, " << offers << " offers, "
              << secondsBetweenPleasures << " s between pleasures\n";
    EXPECT_GE(person.pictures, 14);
    EXPECT_LE(offers, 10);
}
