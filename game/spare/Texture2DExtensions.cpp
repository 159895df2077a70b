#include "game/spare/Texture2DExtensions.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"

namespace Game::Texture2DExtensions {

using Engine::Color32;
using Engine::Vector2;

static Color32 At(const Picture& picture, int x, int y) {
    return picture.pixels[std::clamp(y, 0, picture.height - 1) * picture.width + std::clamp(x, 0, picture.width - 1)];
}

static Color32 Nearest(const Picture& source, Vector2 place, Vector2) {
    return At(source, static_cast<int>(std::nearbyint(place.x)), static_cast<int>(std::nearbyint(place.y)));
}

static Color32 Bilinear(const Picture& source, Vector2 place, Vector2) {
    int x = static_cast<int>(place.x), y = static_cast<int>(place.y);
    auto color = [&](int dx, int dy) { return Engine::ToColor(At(source, x + dx, y + dy)); };
    float across = place.x - static_cast<float>(x), up = place.y - static_cast<float>(y);
    return Engine::ToColor32(Engine::Lerp(
        Engine::Lerp(color(0, 0), color(1, 0), across), Engine::Lerp(color(0, 1), color(1, 1), across), up));
}

static Color32 Average(const Picture& source, Vector2 place, Vector2 ratio) {
    auto first = [](float from) { return std::max(static_cast<int>(std::floor(from)), 0); };
    int x0 = first(place.x - ratio.x / 2), y0 = first(place.y - ratio.y / 2);
    int x1 = std::min(static_cast<int>(std::ceil(place.x + ratio.x / 2)), source.width),
        y1 = std::min(static_cast<int>(std::ceil(place.y + ratio.y / 2)), source.height);
    int red = 0, green = 0, blue = 0, count = std::max((x1 - x0) * (y1 - y0), 1);
    for (int y = y0; y < y1; y++)
        for (int x = x0; x < x1; x++) {
            Color32 pixel = At(source, x, y);
            red += pixel.r;
            green += pixel.g;
            blue += pixel.b;
        }
    auto mean = [count](int sum) { return static_cast<std::uint8_t>(sum / count); };
    return {mean(red), mean(green), mean(blue), 255};
}

Picture ResizeTexture(const Picture& source, ImageFilterMode filter, int width, int height) {
    if (filter == ImageFilterMode::Bilinear && (width > source.width || height > source.height)) {
        Engine::Log::Error("RealResize: Do not use Bilinear filter while upscaling the texture!");
        return {};
    }
    static constexpr Color32 (*samplers[])(const Picture&, Vector2, Vector2) = {Nearest, Bilinear, Average};
    Vector2 ratio = Vector2(source.width, source.height) / Vector2(width, height);
    Picture result{width, height, {}};
    result.pixels.reserve(static_cast<std::size_t>(width) * height);
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++)
            result.pixels.push_back(samplers[static_cast<int>(filter)](source, Vector2(column, row) * ratio, ratio));
    return result;
}

Picture CropToSquare(const Picture& source) {
    int side = std::min(source.width, source.height), x = (source.width - side) / 2, y = (source.height - side) / 2;
    Picture result{side, side, {}};
    for (int row = 0; row < side; row++) {
        auto start = source.pixels.begin() + (row + y) * source.width + x;
        result.pixels.insert(result.pixels.end(), start, start + side);
    }
    return result;
}

static Picture Read(const Engine::Texture& texture) { return {texture.Width(), texture.Height(), texture.Pixels()}; }
static Engine::Ref<Engine::Texture> Write(const Picture& picture) {
    auto texture = Engine::Make<Engine::Texture>(picture.width, picture.height);
    texture->SetPixels(picture.pixels);
    return texture;
}

Engine::Ref<Engine::Texture> RealResize(
    Engine::Ref<Engine::Texture> texture, ImageFilterMode filter, int width, int height) {
    if (texture->Width() == width && texture->Height() == height) return texture;
    Picture resized = ResizeTexture(Read(*texture), filter, width, height);
    return resized.pixels.empty() ? texture : Write(resized);
}

Engine::Ref<Engine::Texture> RealResize(Engine::Ref<Engine::Texture> texture, ImageFilterMode filter, float scale) {
    auto scaled = [scale](int size) { return static_cast<int>(std::nearbyint(static_cast<float>(size) * scale)); };
    return RealResize(texture, filter, scaled(texture->Width()), scaled(texture->Height()));
}

Engine::Ref<Engine::Texture> ResizeAndCrop(Engine::Ref<Engine::Texture> texture, ImageFilterMode filter, int side) {
    if (texture->Width() != texture->Height()) texture = Write(CropToSquare(Read(*texture)));
    return RealResize(texture, filter, side, side);
}

}
