#pragma once

#include "engine/core/Math.h"

struct SDL_Window;

namespace Engine::Window {

// The desktop paints this colour where a window has grown, until the picture that fits has been drawn. The old picture
// stays in its corner meanwhile.
void SetGround(SDL_Window* window, Color color);

}
