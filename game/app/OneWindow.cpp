#include "game/app/OneWindow.h"

#include <csignal>

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Window.h"

namespace Game::OneWindow {

bool Claim() {
    std::signal(SIGUSR1, [](int) { Engine::Window::ComeToFront(); });
    int other = Engine::Files::Claim(Engine::Application::DataFolder() / "window.lock");
    if (other > 0) kill(other, SIGUSR1);
    return other == 0;
}

}
