#include <csignal>
#include <cstdlib>
#include <iostream>
#include <malloc.h>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/scene/Lifecycle.h"
#include "game/app/OneWindow.h"
#include "game/app/Program.h"

// Large blocks go back to the system when they are freed, however many of them there were; but not what each frame
// takes and frees again.
static void KeepMemorySmall() {
    mallopt(M_MMAP_THRESHOLD, 1 << 19);
    mallopt(M_TRIM_THRESHOLD, 1 << 22);
}

int main(int count, char** arguments) {
    KeepMemorySmall();
    for (int i = 1; i < count; i++) {
        if (std::string_view(arguments[i]) != "--debug") {
            std::cerr << "Usage: " << arguments[0] << " [--debug]\n--debug opens the controls of the game's makers.\n";
            return 2;
        }
        Engine::Application::SetDebugBuild(true);
    }
    // A signal ends the game in order, also while it starts.
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { Engine::Application::Quit(); });
    if (!Game::OneWindow::Claim()) {
        std::cout << "The game is open already.\n";
        return 0;
    }
    Engine::Log::KeepIn(Engine::Application::DataFolder() / "log.txt");
    if (!Game::Program::Start()) return 1;
    Engine::Lifecycle::Run();
    // All is saved. Requests and other threads' work still under way end with the process.
    std::_Exit(0);
}
