#include "engine/scene/Lifecycle.h"

#include <chrono>
#include <csignal>
#include <thread>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Scene.h"

namespace Engine::Lifecycle {

static bool isInBackground = false;

bool IsInBackground() { return isInBackground; }

// Whatever goes wrong there, the game is paused and saved after it.
static void TellVisible(bool isVisible) {
    try {
        OnVisibilityChanged(isVisible);
    } catch (...) {
        Log::Exception(std::current_exception(), "visibility");
    }
}

void GoToBackground() {
    if (std::exchange(isInBackground, true)) return;
    Scene::SendFocus(false);
    // What listeners wait to do at the end of a frame still happens.
    Scene::Step(0);
    TellVisible(false);
    Scene::SendPause(true);
    Preferences::Save();
}

void Return() {
    if (!std::exchange(isInBackground, false)) return;
    Scene::SendPause(false);
    TellVisible(true);
    Scene::SendFocus(true);
}

void Leave() {
    GoToBackground();
    Scene::SendQuit();
    Preferences::Save();
    Scene::Clear();
    Preferences::Save();
    isInBackground = false;
}

void Run() {
    using Clock = std::chrono::steady_clock;
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { Application::Quit(); });
    Window::OnCloseRequested += [] { Application::Quit(); };
    Window::OnVisibleChanged += [](bool isVisible) { isVisible ? Return() : GoToBackground(); };
    Window::OnFocusChanged += [](bool hasFocus) {
        if (!isInBackground) Scene::SendFocus(hasFocus);
    };

    auto last = Clock::now();
    while (!Application::IsQuitting()) {
        Window::Poll();
        if (isInBackground) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            last = Clock::now();
            continue;
        }
        auto now = Clock::now();
        // A long stop, such as a moved window, must not jump the game ahead.
        float step = std::min(std::chrono::duration<float>(now - last).count(), 0.1f);
        last = now;
        Scene::Step(step);
        Window::Present();
        auto frame = std::chrono::duration<double>(1.0 / std::max(Application::TargetFrameRate(), 1));
        std::this_thread::sleep_until(now + std::chrono::duration_cast<Clock::duration>(frame));
    }
    Leave();
}

}
