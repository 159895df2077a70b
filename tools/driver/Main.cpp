#include <fstream>
#include <iostream>

#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "game/app/Driver.h"
#include "game/app/OneWindow.h"
#include "game/app/Program.h"
#include "phone/Region.h"

static constexpr const char* Usage =
    R"(Plays the game by written orders, one a line, from a file or as they come:
driver [--size 1080x1920] [--scale 0.5] [--data FOLDER] [--speed 1] [--scene NAME] [--day 2026-12-24]
       [--europe on] [FILE]
In Europe the game asks for consent before it starts.
)";

int main(int count, char** arguments) {
    using namespace Engine;
    Game::Program::Options options{.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 1};
    std::string file;
    float speed = 0;
    std::optional<DateTime> day;
    Phone::Region::isInEurope = false;
    for (int i = 1; i < count; i++) {
        std::string name = arguments[i];
        if (!name.starts_with("--")) {
            file = name;
            continue;
        }
        if (name == "--help") {
            std::cout << Usage << Game::Driver::Orders;
            return 0;
        }
        std::string value = i + 1 < count ? arguments[++i] : "";
        auto number = Text::ToFloat(value);
        auto size = Text::Split(value, 'x');
        if (name == "--size" && size.size() == 2 && Text::ToFloat(size[0]) && Text::ToFloat(size[1])) {
            options.screenSize = {*Text::ToFloat(size[0]), *Text::ToFloat(size[1])};
        } else if (name == "--scale" && number) {
            options.scale = *number;
        } else if (name == "--speed" && number) {
            speed = *number;
        } else if (name == "--data" && !value.empty()) {
            Application::SetDataFolder(value);
        } else if (name == "--day" && DateTime::FromText(value)) {
            day = DateTime::FromText(value);
        } else if (name == "--europe" && (value == "on" || value == "off")) {
            Phone::Region::isInEurope = value == "on";
        } else if (name == "--scene" && !value.empty()) {
            options.scene = value;
        } else {
            std::cerr << "What does '" << name << " " << value << "' mean?\n";
            return 2;
        }
    }
    std::ifstream orders(file);
    if (!file.empty() && !orders) {
        std::cerr << "There is no file '" << file << "'.\n";
        return 2;
    }
    if (!Game::OneWindow::Claim()) {
        std::cerr << "Another game has this data folder.\n";
        return 1;
    }
    Game::Driver driver(std::cout);
    driver.SetSpeed(speed);
    if (day) driver.SetDay(*day);
    if (!Game::Program::Start(options)) return 1;
    driver.Wait(1);
    bool isGood = driver.Run(file.empty() ? std::cin : orders);
    std::cout.flush();
    std::_Exit(isGood ? 0 : 1);
}
