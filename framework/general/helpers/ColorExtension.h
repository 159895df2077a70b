#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Math.h"

namespace Modules::General {

// Colours by hue, saturation and lightness.
namespace ColorExtension {

float GetBrightness(Engine::Color color);
float GetSaturation(Engine::Color color);
// Degrees from 0 up to 360; greys have 0.
float GetHue(Engine::Color color);
// "#RRGGBBAA".
std::string ToHex(Engine::Color color);

}

// Colours as one number: alpha, red, green and blue from the high byte down.
namespace Color32Extension {

std::uint32_t ToUInt(Engine::Color32 color);
std::int32_t ToInt(Engine::Color32 color);
Engine::Color32 ToColor32(std::uint32_t number);
std::string ToHex(Engine::Color32 color);

}

}
