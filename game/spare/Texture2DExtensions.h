#pragma once

#include <vector>

#include "engine/graphics/Texture.h"

// Pictures brought to another size, pixel by pixel.
namespace Game::Texture2DExtensions {

enum class ImageFilterMode { Nearest, Bilinear, Average };
struct Picture {
    int width = 0, height = 0;
    std::vector<Engine::Color32> pixels;
};

// Empty for a bilinear enlargement, which is refused.
Picture ResizeTexture(const Picture& source, ImageFilterMode filter, int width, int height);
// The largest square in the picture's middle.
Picture CropToSquare(const Picture& source);
// A new texture, or the one that was given when nothing is to be done or can be done.
Engine::Ref<Engine::Texture> RealResize(
    Engine::Ref<Engine::Texture> texture, ImageFilterMode filter, int width, int height);
Engine::Ref<Engine::Texture> RealResize(Engine::Ref<Engine::Texture> texture, ImageFilterMode filter, float scale);
Engine::Ref<Engine::Texture> ResizeAndCrop(Engine::Ref<Engine::Texture> texture, ImageFilterMode filter, int side);

}
