#include "game/app/Program.h"

#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/device/Analytics.h"
#include "engine/graphics/Window.h"
#include "phone/Advertising.h"
#include "phone/Screen.h"

namespace Game::Program {

bool Start(const Options& options) {
    if (!Engine::Window::Open(
            {.isOffscreen = options.isOffscreen, .screenSize = options.screenSize, .scale = options.scale}))
        return false;
    Phone::Screen::Create();
    // Here players only see the videos that they ask for themselves.
    Phone::Advertising::SetInventory(Phone::Advertising::RewardedVideo);
    // Nothing is measured until the player has been asked.
    Engine::Analytics::SetEnabled(false);
    if (Engine::Template::LoadScene(options.scene)) return true;
    Engine::Log::Tell("The game can't start: some of its files are damaged. Please install it again.");
    return false;
}

}
