#include "game/spare/HSLColor.h"

#include <cmath>

#include "engine/core/Text.h"
#include "framework/general/helpers/ColorExtension.h"

namespace Halvex {

namespace ColorExtension = Modules::General::ColorExtension;

HSLColor::HSLColor(Engine::Color color)
    : hue(ColorExtension::GetHue(color) / 360), saturation(ColorExtension::GetSaturation(color)),
      luminosity(ColorExtension::GetBrightness(color)) {}

static float Component(float low, float high, float place) {
    place -= std::floor(place);
    if (place < 1 / 6.0f) return low + (high - low) * 6 * place;
    if (place < 0.5f) return high;
    return place < 2 / 3.0f ? low + (high - low) * (2 / 3.0f - place) * 6 : low;
}

Engine::Color HSLColor::ToColor() const {
    if (luminosity == 0) return Engine::Color::Black;
    if (saturation == 0) return {luminosity, luminosity, luminosity};
    float high = luminosity < 0.5f ? luminosity * (1 + saturation) : luminosity + saturation - luminosity * saturation,
          low = 2 * luminosity - high;
    return {Component(low, high, hue + 1 / 3.0f), Component(low, high, hue), Component(low, high, hue - 1 / 3.0f)};
}

// A number with at most two decimals and without zeros at its end.
static std::string Short(float value) {
    std::string text = Engine::Text::Fixed(value, 2);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
}

std::string HSLColor::ToText() const {
    return "H: " + Short(Hue()) + " S: " + Short(Saturation()) + " L: " + Short(Luminosity());
}

std::string HSLColor::ToRGBText() const {
    Engine::Color color = ToColor();
    return "R: " + Short(color.r) + " G: " + Short(color.g) + " B: " + Short(color.b);
}

}
