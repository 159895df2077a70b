#include "engine/graphics/Window.h"

#include <EGL/egl.h>
#include <SDL.h>
#include <algorithm>
#include <atomic>
#include <cmath>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/WindowGround.h"
#include "engine/input/Input.h"

namespace Engine::Window {

struct Raiser : EventRaiser<Raiser> {};

namespace {

constexpr int TitleBar = 40;         // the highest that a desktop gives a window
constexpr float Readable = 0.375f;   // pixels for each reported one, at which small letters are ten high
constexpr Vector2 Least{1080, 1400}; // that all screens find room in

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
float fixedScale = 0, frameSeconds = 1 / 60.0f;
bool isPinching = false, isOffscreen = false;
bool keepsPictures = false; // in the window's buffer, after it has been shown
int shownVersion = -1;      // of the screen's picture
int wholePictures = 0;      // still to come: the driver's buffer follows the window late, and is empty then
bool isLeftOut = false;     // the last picture, because the window had changed meanwhile

bool StartVideo(bool offscreen) {
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1"); // the other way, a missing driver ends the process without a word
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // The left button comes as a finger: its press counts even when the release before it went to another window.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // who returns by taking a piece has it in his hand
    // Where the processor draws, more threads than these mostly wait for each other.
    setenv("LP_NUM_THREADS", std::to_string(std::min(std::thread::hardware_concurrency(), 4u)).c_str(), false);
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

// Without a display SDL may choose to draw into nothing.
bool HasDisplay() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}

bool MakeWindow(const std::string& title, SDL_Rect place) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window) context = SDL_GL_CreateContext(window);
    keepsPictures = context &&
        eglSurfaceAttrib(
            eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW), EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED);
    if (context) return true;
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    return false;
}

std::pair<int, int> WindowPixels() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {width, height};
}

void FitScreen() {
    auto [width, height] = WindowPixels();
    if (!isOffscreen && width > 0 && height > 0) Application::SetScreenSize(ScreenIn({width, height}));
    Vector2 size = Application::ScreenSize();
    float scale = fixedScale > 0 ? fixedScale : isOffscreen ? 1 : std::min(width / size.x, height / size.y);
    Graphics::SetScreenPixels(int(std::round(size.x * scale)), int(std::round(size.y * scale)));
}

// A fast screen shows each frame more than once.
void FitScreenPace() {
    SDL_DisplayMode mode{};
    SDL_GetWindowDisplayMode(window, &mode);
    int wanted = std::max(Application::TargetFrameRate(), 1), rate = mode.refresh_rate > 0 ? mode.refresh_rate : wanted;
    int times = std::max(int(std::round(float(rate) / wanted)), 1);
    frameSeconds = float(times) / rate;
    SDL_GL_SetSwapInterval(isOffscreen ? 0 : times);
}

// From the window's points to reported pixels; the screen stands in the middle of a window of another shape.
Vector2 ToScreen(float x, float y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    Vector2 size = Application::ScreenSize();
    float scale = std::max(size.x / width, size.y / height);
    return {size.x / 2 + (x - width / 2.0f) * scale, size.y / 2 - (y - height / 2.0f) * scale};
}

Vector2 Mirrored(Vector2 position) { return Application::ScreenSize() - position; }

Key ToKey(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_LCTRL:
    case SDLK_RCTRL: return Key::Control;
    default: return code < 128 ? static_cast<Key>(code) : Key::None;
    }
}

void MoveMouse(Vector2 place) {
    Input::Move(Input::MouseFinger, place);
    if (isPinching) Input::Move(Input::MirroredFinger, Mirrored(place));
}

void HandleMouseButton(const SDL_TouchFingerEvent& event, Vector2 place) {
    if (event.type == SDL_FINGERDOWN) {
        Input::Press(Input::MouseFinger, place);
        if ((isPinching = SDL_GetModState() & KMOD_CTRL)) Input::Press(Input::MirroredFinger, Mirrored(place));
    } else if (event.type == SDL_FINGERUP) {
        Input::Release(Input::MouseFinger, place);
        if (std::exchange(isPinching, false)) Input::Release(Input::MirroredFinger, Mirrored(place));
    }
}

void HandleFinger(const SDL_TouchFingerEvent& event) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    Vector2 place = ToScreen(event.x * width, event.y * height);
    if (event.touchId == SDL_MOUSE_TOUCHID) return HandleMouseButton(event, place);
    int finger = static_cast<int>(event.fingerId % 1000) + Input::FirstFinger;
    if (event.type == SDL_FINGERDOWN)
        Input::Press(finger, place);
    else if (event.type == SDL_FINGERMOTION)
        Input::Move(finger, place);
    else
        Input::Release(finger, place);
}

// A finger that is down when the player turns to something else may never be lifted.
void LetGo() {
    isPinching = false;
    Input::CancelAll();
}

// Where the mouse is when the window has changed around it, and reports nothing.
void FindMouse() {
    int x = 0, y = 0, left = 0, top = 0;
    SDL_GetGlobalMouseState(&x, &y);
    SDL_GetWindowPosition(window, &left, &top);
    MoveMouse(ToScreen(float(x - left), float(y - top)));
}

void HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_MOVED: FindMouse(); break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        FitScreen();
        FindMouse();
        shownVersion = -1;
        wholePictures = 2;
        break;
    case SDL_WINDOWEVENT_EXPOSED: shownVersion = -1; break;
    case SDL_WINDOWEVENT_DISPLAY_CHANGED: FitScreenPace(); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: Raiser::Raise(OnFocusChanged, true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        LetGo();
        Raiser::Raise(OnFocusChanged, false);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        LetGo();
        Raiser::Raise(OnVisibleChanged, false);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
        shownVersion = -1;
        Raiser::Raise(OnVisibleChanged, true);
        break;
    default: break;
    }
}

}

Vector2 ScreenIn(Vector2 window) {
    float aspect = std::clamp(window.y / window.x, 0.1f, 10.0f);
    float height = std::max(std::clamp(window.y / Readable, Least.y, 1920.0f), Least.x * aspect);
    return glm::round(Vector2(height / aspect, height));
}

bool Open(const Options& options) {
    if (window) return true;
    const char* wanted = SDL_getenv("SDL_VIDEODRIVER");
    isOffscreen = options.isOffscreen || (wanted && std::string_view(wanted) == "offscreen");
    fixedScale = options.scale;
    if (options.screenSize.x > 0) Application::SetScreenSize(options.screenSize);
    SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, 540, 960}, desktop;
    if (StartVideo(isOffscreen) && (isOffscreen || HasDisplay())) {
        if (!isOffscreen && SDL_GetDisplayUsableBounds(0, &desktop) == 0) {
            // As high as the desktop allows, and as wide as a picture of that height: on a small screen its numbers
            // need every pixel.
            place.h = std::min({desktop.h - TitleBar, desktop.w * 10 / 7, 1920});
            place.w = place.h * 7 / 10;
            place.x = desktop.x + (desktop.w - place.w) / 2;
            place.y = desktop.y + (desktop.h - TitleBar - place.h) / 2; // of the title bar
        }
        if (MakeWindow(options.title, place)) {
            SetGround(window, options.ground);
            SDL_SetWindowMinimumSize(
                window, std::min(int(Least.x * Readable), place.w), std::min(int(Least.y * Readable), place.h));
        }
    }
    if (!window) {
        Log::Tell(isOffscreen || HasDisplay() ? std::string("Nothing can be drawn on this machine: ") + SDL_GetError()
                                              : "There is no display to show a window on.");
        return false;
    }
    FitScreenPace();
    Graphics::Start();
    FitScreen();
    return true;
}

void Close() {
    if (!window) return;
    // The device's objects go with the context; the process is about to end.
    SDL_HideWindow(window);
}

static std::atomic<bool> isWantedInFront;
void ComeToFront() { isWantedInFront = true; }

void Poll() {
    if (window && isWantedInFront.exchange(false)) {
        SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
        SDL_FlashWindow(window, SDL_FLASH_UNTIL_FOCUSED); // where the desktop decides itself what is in front
    }
    SDL_Event event;
    while (window && SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: Raiser::Raise(OnCloseRequested); break;
        case SDL_WINDOWEVENT: HandleWindow(event.window); break;
        case SDL_MOUSEMOTION: MoveMouse(ToScreen(event.motion.x, event.motion.y)); break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_RIGHT) Input::PressKey(Key::RightMouseButton);
            break;
        case SDL_MOUSEWHEEL: Input::TurnWheel({event.wheel.preciseX, event.wheel.preciseY}); break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: HandleFinger(event.tfinger); break;
        case SDL_KEYDOWN:
            if (!event.key.repeat) Input::PressKey(ToKey(event.key.keysym.sym));
            break;
        default: break;
        }
    }
}

float FrameSeconds() { return frameSeconds; }

bool Present() {
    int version = Graphics::ScreenVersion(), before = std::exchange(shownVersion, version);
    if (!window || before == version) return false;
    if (isOffscreen) return true;
    auto size = WindowPixels();
    Graphics::Present(size.first, size.second, keepsPictures && before >= 0);
    // A window that has changed meanwhile keeps its old picture until the one that fits comes. But never for two frames
    // in a row, or one that is being pulled would stand still.
    SDL_PumpEvents();
    if (size != WindowPixels() && !std::exchange(isLeftOut, true)) {
        shownVersion = -1;
        return false;
    }
    isLeftOut = false;
    SDL_GL_SwapWindow(window);
    if (wholePictures > 0 && wholePictures--) shownVersion = -1;
    return true;
}

namespace {
std::atomic<bool> isWaiting = false, isWoken = false;
std::mutex wakeLock;
std::condition_variable woken;
}

void Wait(float seconds) {
    isWaiting = true;
    if (window && !isOffscreen) {
        if (!isWoken) SDL_WaitEventTimeout(nullptr, std::max(int(seconds * 1000), 1));
    } else {
        std::unique_lock guard(wakeLock);
        woken.wait_for(guard, std::chrono::duration<float>(seconds), [] { return isWoken.load(); });
    }
    isWaiting = isWoken = false;
}

void Wake() {
    {
        std::lock_guard guard(wakeLock);
        isWoken = true;
    }
    woken.notify_all();
    if (!isWaiting || !window || isOffscreen) return;
    SDL_Event event{};
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
}

}
