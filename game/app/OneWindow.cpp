#include "game/app/OneWindow.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Window.h"

namespace Game::OneWindow {

bool Claim() {
    std::signal(SIGUSR1, [](int) { Engine::Window::ComeToFront(); });
    std::error_code ignored;
    std::filesystem::create_directories(Engine::Application::DataFolder(), ignored);
    // Never closed: the lock lasts as long as the process.
    int file = open((Engine::Application::DataFolder() / "window.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET};
    bool isTaken = file >= 0 && fcntl(file, F_SETLK, &lock) != 0 && (errno == EACCES || errno == EAGAIN);
    if (!isTaken) return true; // also where files can't be locked
    if (fcntl(file, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK && lock.l_pid > 0) kill(lock.l_pid, SIGUSR1);
    return false;
}

}
