#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Math.h"

namespace Engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen, in reported pixels from the lower left corner.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position{0};
    Vector2 movement{0}; // since the last frame
    float time = 0;      // since the last frame in which it changed
};

enum class Key {
    None = 0,
    Back = 27,
    Enter = 13,
    Space = 32,
    Backspace = 8,
    Left = 256,
    Right,
    Up,
    Down,
    Control,
    RightMouseButton
};

// What the player does, the same for everybody during a frame. The window reports it, or a test in its place.
namespace Input {

// The mouse's button is a finger too. The one that mirrors it helps it to pinch, and feels nothing else. Real fingers
// count from the last of these numbers.
inline constexpr int MouseFinger = 0, MirroredFinger = 9, FirstFinger = 10;
const std::vector<Touch>& Touches();
// Off, only the first finger counts.
bool IsMultiTouch();
void SetMultiTouch(bool value);

// The key went down in this frame. Letters are their small character.
bool WasPressed(Key key);
Vector2 MousePosition();
Vector2 Wheel(); // turned in this frame
bool IsMouseHeld();

// Hides all input from the game until the next frame.
void Reset();
// For the makers' controls, which feel the fingers even then.
const std::vector<Touch>& HiddenTouches();

// For the window and for tests: take effect when the next frame begins. A finger that goes down and up between two
// frames is still seen for one frame.
void Press(int finger, Vector2 position);
void Move(int finger, Vector2 position);
void Release(int finger, Vector2 position);
void Cancel(int finger);
// For every finger that is down: whoever goes away won't hear of its end.
void CancelAll();
void PressKey(Key key);
void TurnWheel(Vector2 amount);
void PointMouse(Vector2 position);

// The frame's input is known; comes before everything else in the frame.
inline EventOf<struct Raiser> OnChanged;

}

}
