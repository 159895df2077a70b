#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Math.h"

// The game's window on the desktop. Touches, keys and the wheel go to Input; the left mouse button is a finger, and
// with Ctrl held a second one mirrors it around the middle of the screen.
namespace Engine::Window {

struct Options {
    std::string title = "Facets";
    Color ground;             // shown until something has been drawn there
    bool isOffscreen = false; // no window, the same pictures
    Vector2 screenSize{0};    // as reported to the game; chosen by the desktop when 0
    float scale = 0;          // drawn pixels for each reported one; chosen by the window when 0
};

// The screen that the game believes in, inside a window of so many pixels: in its shape, usually 1920 high, and less
// where letters would be too small to read.
Vector2 ScreenIn(Vector2 window);

// Opens it and starts the graphics. False when there is no display or no way to draw, which the terminal is told.
bool Open(const Options& options = {});
void Close();

// Asks the desktop to show the window before all others. May be called by a signal's handler.
void ComeToFront();

// Hands over what has happened since the last call.
void Poll();
// Shows the drawn frame; false when the window shows it already.
bool Present();
// How long the screen shows each frame.
float FrameSeconds();
// Waits until something happens to the window or Wake is called, from any thread.
void Wait(float seconds);
void Wake();

inline EventOf<struct Raiser> OnCloseRequested;
inline EventOf<struct Raiser, bool> OnFocusChanged; // true when the player came back
inline EventOf<struct Raiser, bool> OnVisibleChanged;

}
