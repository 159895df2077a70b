#include "game/app/Driver.h"

#include <sstream>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"

using namespace Engine;

namespace {

struct DriverTest : InterfaceTest {
    DriverTest() : driver(out) {
        auto image = Add<Image>("Lamp", {100, 0}, {200, 200});
        image->Owner().AddComponent<Button>()->OnClick += [this] { presses++; };
    }
    // What it says when a line fails; nothing when all goes well.
    std::string Run(const std::string& orders) {
        std::istringstream lines(orders);
        bool isGood = driver.Run(lines);
        std::string said = std::exchange(out, std::ostringstream()).str();
        EXPECT_EQ(isGood, said.empty()) << said;
        return said;
    }

    std::ostringstream out;
    Game::Driver driver;
    int presses = 0;
};

TEST_F(DriverTest, PlaysOrdersAndChecksWhatTheyLeadTo) {
    EXPECT_EQ(Run("# by name, by path and by place\ntap Lamp\ntap canvas/Lamp\n\ntap 640 960\n"), "");
    EXPECT_EQ(presses, 3);
    EXPECT_EQ(Run("down 640 960\nmove 640 1500 4\nup\nwait 2"), "");
    EXPECT_EQ(presses, 3);
    EXPECT_EQ(Run("expect Lamp.RectTransform.anchoredPosition.x 100\nexpect Lamp.Image.fillMethod 0\nexpect "
                  "Lamp.Button.interactable true"),
        "");
}

TEST_F(DriverTest, TapsOnlyWhatFeelsIt) {
    Add<Image>("Icon", {0, 0}, {50, 50}, Scene::Find("Lamp"))->SetTakesTouches(false);
    EXPECT_EQ(Run("tap Icon"), "");
    EXPECT_EQ(presses, 1);
    Add<Image>("Far", {900, 0}, {200, 200});
    Add<Image>("Curtain", {100, 0}, {300, 300});
    Add<Image>("Twin", {-300, 0}, {50, 50});
    Add<Image>("Twin", {-300, 300}, {50, 50}, Scene::Find("Far"));
    Add<Image>("Hidden", {-300, 0}, {50, 50})->Owner().SetActive(false);
    const std::pair<const char*, const char*> cases[] = {
        {"Lamp", "'Lamp' is covered by canvas/Curtain"},
        {"Far", "'Far' lies outside the window"},
        {"Twin", "several are called 'Twin', such as canvas/Far/Twin and canvas/Twin"},
        {"Hidden", "'Hidden' isn't shown"},
    };
    for (auto [name, reason] : cases)
        EXPECT_EQ(Run("tap " + std::string(name)), "line 1, \"tap " + std::string(name) + "\": " + reason + "\n");
    EXPECT_EQ(presses, 1);
}

TEST_F(DriverTest, TellsWhatIsWrongAndStops) {
    const std::pair<const char*, const char*> cases[] = {
        {"dance", "'dance' is no order"},
        {"wait", "'wait' needs 1 words after it"},
        {"wait long", "'long' is no number"},
        {"answer maybe", "'answer' is ads or none"},
        {"tap Nowhere", "there is no object 'Nowhere'"},
        {"show Lamp.Engine", "'Lamp' has no component 'Engine'"},
        {"expect Lamp.Image.radius 7", "Lamp.Image.radius is 0.0, not 7"},
        {"place 1 1", "no picture is played"},
        {"press Yes", "there is no popup with the button 'Yes'"},
    };
    for (auto [order, reason] : cases)
        EXPECT_EQ(Run(order + std::string("\ntap Lamp")), "line 1, \"" + std::string(order) + "\": " + reason + "\n");
    EXPECT_EQ(presses, 0);
    EXPECT_EQ(Run("quit\nwait 1"), "line 2, \"wait 1\": the game has ended already\n");
}

}
