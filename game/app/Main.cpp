#include <cstdio>
#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/scene/Lifecycle.h"
#include "game/app/OneWindow.h"
#include "game/app/Program.h"

int main() {
    if (!Game::OneWindow::Claim()) {
        std::puts("The game is open already.");
        return 0;
    }
    Engine::Log::KeepIn(Engine::Application::DataFolder() / "log.txt");
    if (!Game::Program::Start()) return 1;
    Engine::Lifecycle::Run();
    // All is saved. Requests and other threads' work still under way end with the process.
    std::_Exit(0);
}
