#include <cstdlib>

#include "engine/scene/Lifecycle.h"
#include "game/app/Program.h"

int main() {
    if (!Game::Program::Start()) return 1;
    Engine::Lifecycle::Run();
    // All is saved. Requests and other threads' work still under way end with the process.
    std::_Exit(0);
}
