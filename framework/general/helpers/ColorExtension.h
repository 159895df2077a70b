#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Math.h"

namespace Modules::General {

// Colours by hue, saturation and lightness.
namespace ColorExtension {

// A colour with some of its parts replaced.
template <class Color> Color SetR(Color color, decltype(Color::r) r) {
    color.r = r;
    return color;
}
template <class Color> Color SetG(Color color, decltype(Color::g) g) {
    color.g = g;
    return color;
}
template <class Color> Color SetB(Color color, decltype(Color::b) b) {
    color.b = b;
    return color;
}
template <class Color> Color SetA(Color color, decltype(Color::a) a) {
    color.a = a;
    return color;
}

Engine::Color RandomColor(); // opaque
// Red, green and blue by as much lighter, or darker, as there is room.
Engine::Color Shift(Engine::Color color, float shift);
float GetBrightness(Engine::Color color);
float GetSaturation(Engine::Color color);
// The hue in degrees, from 0 up to 360; greys have 0.
float GetHue(Engine::Color color);
// A colour as "#RRGGBBAA".
std::string ToHex(Engine::Color color);

}

// The same for colours in bytes.
namespace Color32Extension {

using ColorExtension::SetR, ColorExtension::SetG, ColorExtension::SetB, ColorExtension::SetA;

Engine::Color32 RandomColor();
Engine::Color32 Shift(Engine::Color32 color, int shift);
inline float GetBrightness(Engine::Color32 color) { return ColorExtension::GetBrightness(Engine::ToColor(color)); }
inline float GetSaturation(Engine::Color32 color) { return ColorExtension::GetSaturation(Engine::ToColor(color)); }
inline float GetHue(Engine::Color32 color) { return ColorExtension::GetHue(Engine::ToColor(color)); }
// A colour as one number: alpha, red, green and blue from the high byte down.
std::uint32_t ToUInt(Engine::Color32 color);
std::int32_t ToInt(Engine::Color32 color);
Engine::Color32 ToColor32(std::uint32_t number);
std::string ToHex(Engine::Color32 color);

}

}
