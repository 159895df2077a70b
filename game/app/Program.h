#pragma once

#include <string>

#include "engine/core/Math.h"

// The way from the start of the process to the first frame, the same for players and for the driver.
namespace Game::Program {

struct Options {
    bool isOffscreen = false;
    Engine::Vector2 screenSize{0};
    float scale = 0;
    std::string scene = "Scenes/Main";
};

// False when nothing can be drawn or the scene can't be read.
bool Start(const Options& options = {});

}
