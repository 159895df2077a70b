#include <GLES3/gl3.h>
#include <SDL.h>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <memory>
#include <thread>
#include <unistd.h>

#include "benchmarks/Compare.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "game/app/Driver.h"
#include "game/app/Program.h"

using namespace Engine;

namespace {

// In a window where there is a display.
bool IsOffscreen() { return !std::getenv("DISPLAY"); }

// The measured games are killed: their data go with the program that has started them.
const struct Data {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("gallery-" + std::to_string(getpid()));
    ~Data() { std::filesystem::remove_all(folder); }
} data;

// Starts the real game for a player who has finished the first picture, so that it shows the gallery.
void RunGallery(std::function<void(float seconds)> play) {
    Application::SetDataFolder(data.folder / std::to_string(getpid()));
    {
        Game::Driver driver(std::cerr);
        if (!Game::Program::Start({.isOffscreen = IsOffscreen()})) std::abort();
        for (const char* order : {"wait 200", "place 8 10", "wait 800", "back", "wait 300"}) driver.Order(order);
    }
    Scene::OnFrameEnded += [play, start = Time::UnscaledNow(), isReady = false]() mutable {
        float seconds = Time::UnscaledNow() - start;
        glFinish(); // as the bare window does, since a picture that nobody waits for may never be drawn
        if (play) play(seconds);
        if (seconds > 3 && !std::exchange(isReady, true)) BeginMeasuring();
    };
    Lifecycle::Run();
}

void ScrollGallery(float seconds) {
    // The day ends with the driver, and a gallery that is filled anew lets go of the finger.
    if (seconds < 1) return;
    Vector2 finger = Application::ScreenSize() * 0.5f;
    finger.y += 400 * std::sin(seconds * 3);
    static bool isDown = false;
    std::exchange(isDown, true) ? Input::Move(0, finger) : Input::Press(0, finger);
}

void SwapBareWindow() {
    if (IsOffscreen()) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    auto* window = SDL_CreateWindow("", 0, 0, 607, 1080, SDL_WINDOW_OPENGL);
    if (!SDL_GL_CreateContext(window)) std::abort();
    auto next = std::chrono::steady_clock::now();
    for (int frame = 0;; frame++) {
        if (frame == 60) BeginMeasuring();
        glClearColor(float(frame % 60) / 60, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glFinish();
        SDL_GL_SwapWindow(window);
        std::this_thread::sleep_until(next += std::chrono::microseconds(16667));
    }
}

const ProcessorComparison stillGallery(
    "processor time of a still gallery against a bare window that shows 60 pictures a second", 0.25,
    [] { RunGallery(nullptr); }, &SwapBareWindow);
const ProcessorComparison scrollingGallery(
    "processor time of a scrolling gallery against that window", 25, [] { RunGallery(&ScrollGallery); },
    &SwapBareWindow);

}
