#include "engine/scene/Lifecycle.h"
#include "game/app/Program.h"

int main() {
    if (!Game::Program::Start()) return 1;
    Engine::Lifecycle::Run();
    return 0;
}
