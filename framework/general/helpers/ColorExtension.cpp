#include "framework/general/helpers/ColorExtension.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Text.h"

namespace Modules::General {

using Engine::Approximately;

static float Largest(Engine::Color color) { return std::max({color.r, color.g, color.b}); }
static float Smallest(Engine::Color color) { return std::min({color.r, color.g, color.b}); }

Engine::Color ColorExtension::RandomColor() {
    return {Engine::Random::Value(), Engine::Random::Value(), Engine::Random::Value()};
}
Engine::Color ColorExtension::Shift(Engine::Color color, float shift) {
    return {
        Engine::Clamp01(color.r + shift), Engine::Clamp01(color.g + shift), Engine::Clamp01(color.b + shift), color.a};
}

float ColorExtension::GetBrightness(Engine::Color color) { return (Largest(color) + Smallest(color)) / 2; }

float ColorExtension::GetSaturation(Engine::Color color) {
    float max = Largest(color), min = Smallest(color);
    if (Approximately(max, min)) return 0;
    return (max - min) / ((max + min) / 2 <= 0.5f ? max + min : 2 - max - min);
}

float ColorExtension::GetHue(Engine::Color color) {
    auto [r, g, b, a] = color;
    if (Approximately(r, g) && Approximately(g, b)) return 0;
    float max = Largest(color), difference = max - Smallest(color);
    float sixths = Approximately(r, max) ? (g - b) / difference
        : Approximately(g, max)          ? (b - r) / difference + 2
                                         : (r - g) / difference + 4;
    float hue = sixths < 0 ? sixths * 60 + 360 : sixths * 60;
    return hue < 360 ? hue : 0; // what is hardly below 0 is rounded up to the whole circle
}

std::string ColorExtension::ToHex(Engine::Color color) { return Color32Extension::ToHex(Engine::ToColor32(color)); }

static std::uint8_t ToByte(int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, 255)); }
Engine::Color32 Color32Extension::RandomColor() {
    auto random = [] { return ToByte(Engine::Random::Range(0, 256)); };
    return {random(), random(), random()};
}
Engine::Color32 Color32Extension::Shift(Engine::Color32 color, int shift) {
    return {ToByte(color.r + shift), ToByte(color.g + shift), ToByte(color.b + shift), color.a};
}

std::uint32_t Color32Extension::ToUInt(Engine::Color32 color) {
    return std::uint32_t(color.a) << 24 | std::uint32_t(color.r) << 16 | std::uint32_t(color.g) << 8 | color.b;
}
std::int32_t Color32Extension::ToInt(Engine::Color32 color) { return static_cast<std::int32_t>(ToUInt(color)); }
Engine::Color32 Color32Extension::ToColor32(std::uint32_t number) {
    return {std::uint8_t(number >> 16), std::uint8_t(number >> 8), std::uint8_t(number), std::uint8_t(number >> 24)};
}
std::string Color32Extension::ToHex(Engine::Color32 color) {
    return Engine::Text::ToUpper(Engine::Text::FromColor(color));
}

}
