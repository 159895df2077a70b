#pragma once

#include "engine/core/Event.h"

// The ways out of the program and back: to the background, back to the foreground, closed. Every way out walks the same
// road, so whatever is saved when the player leaves is saved always.
namespace Engine::Lifecycle {

// Raised between focus and pause when the program is hidden, and first of all when it comes back. Whoever hears it as
// hidden has finished before the next step.
inline EventOf<struct Raiser, bool> OnVisibilityChanged;

void GoToBackground();
void Return();

// Runs frames until somebody asks to quit or closes the window; then leaves in order.
void Run();
// To the background, then the quit calls, the preferences' last save and the end of every object.
void Leave();

}
