#include "engine/scene/Lifecycle.h"

#include <chrono>
#include <thread>

#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "engine/device/KeptFile.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Pace.h"
#include "engine/scene/Scene.h"

namespace Engine::Lifecycle {

struct Raiser : EventRaiser<Raiser> {};

static bool isInBackground = false;

// Whatever goes wrong there, the game is paused and saved after it.
static void TellVisible(bool isVisible) {
    Log::Guard([=] { Raiser::Raise(OnVisibilityChanged, isVisible); }, "visibility");
}

static void SaveAll() {
    Preferences::Save();
    KeptFile::FinishAll();
}

void GoToBackground() {
    if (std::exchange(isInBackground, true)) return;
    Scene::SendFocus(false);
    // What listeners wait to do at the end of a frame still happens.
    Scene::Step(0);
    TellVisible(false);
    Scene::SendPause(true);
    SaveAll();
    AudioSource::LetDeviceRest();
}

void Return() {
    if (!std::exchange(isInBackground, false)) return;
    AudioSource::WakeDevice();
    Scene::SendPause(false);
    TellVisible(true);
    Scene::SendFocus(true);
}

void Leave() {
    GoToBackground();
    Scene::SendQuit();
    Preferences::Save();
    Scene::Clear();
    SaveAll();
    isInBackground = false;
}

// A frame in which nobody is waited for and nothing moves may be late by this much.
constexpr float RestingSeconds = 0.1f;
// So many frames without a new picture are no mere pause in a movement.
constexpr int StillFrames = 10;

static float SecondsToRest(int stillFrames) {
    if (stillFrames < StillFrames || !Input::Touches().empty()) return 0;
    return std::min(RestingSeconds, Scene::SecondsToNext());
}

void Run() {
    using Clock = Pace::Clock;
    Window::OnCloseRequested += &Application::AskToQuit;
    Window::OnVisibleChanged += [](bool isVisible) { isVisible ? Return() : GoToBackground(); };
    Window::OnFocusChanged += [](bool hasFocus) {
        if (!isInBackground) Scene::SendFocus(hasFocus);
    };
    MainThread::SetWaker(&Window::Wake);

    Pace pace;
    auto last = Clock::now();
    int stillFrames = 0;
    // A long stop, such as a moved window, must not jump the game ahead.
    auto passed = [&] { return std::min(std::chrono::duration<float>(Clock::now() - last).count(), 0.1f); };
    while (!Application::IsQuitting()) {
        Log::KeepShort();
        auto frame = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(Window::FrameSeconds()));
        if (isInBackground) {
            Window::Wait(RestingSeconds);
            Window::Poll();
            last = Clock::now();
            continue;
        }
        if (float rest = SecondsToRest(stillFrames); rest > Window::FrameSeconds()) {
            Window::Wait(rest);
            std::this_thread::sleep_until(last + frame);
            // The time of rest passes before whatever ends it, so that a movement begins at its beginning.
            if (float before = passed() - Window::FrameSeconds(); before > Window::FrameSeconds()) {
                Scene::Step(before);
                last = Clock::now() - frame;
            }
        }
        Window::Poll();
        auto now = Clock::now();
        float step = passed();
        last = now;
        Scene::Step(step);
        bool isShown = Window::Present();
        stillFrames = isShown ? 0 : stillFrames + 1;
        std::this_thread::sleep_until(pace.NextStart(now, Clock::now(), isShown, frame));
    }
    // Nobody looks on while everything is saved.
    Window::Close();
    Leave();
}

}
