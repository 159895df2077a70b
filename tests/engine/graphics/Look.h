#pragma once

#include "engine/graphics/Graphics.h"

// The scene as it looks now. In tests, frames are drawn only where the drawing itself is tested.
inline Engine::Ref<Engine::Texture> Look() {
    Engine::Graphics::DrawFrame();
    return Engine::Graphics::Screenshot();
}
