#pragma once

#include <string>

#include "engine/core/Math.h"

namespace Halvex {

// A colour by hue, saturation and luminosity, each from 0 to 240.
class HSLColor {
public:
    HSLColor() = default;
    HSLColor(Engine::Color color);
    HSLColor(Engine::Color32 color) : HSLColor(Engine::ToColor(color)) {}
    HSLColor(int red, int green, int blue) { SetRGB(red, green, blue); }
    HSLColor(float newHue, float newSaturation, float newLuminosity) {
        SetHue(newHue);
        SetSaturation(newSaturation);
        SetLuminosity(newLuminosity);
    }

    float Hue() const { return hue * Scale; }
    float Saturation() const { return saturation * Scale; }
    float Luminosity() const { return luminosity * Scale; }
    void SetHue(float value) { hue = Engine::Clamp01(value / Scale); }
    void SetSaturation(float value) { saturation = Engine::Clamp01(value / Scale); }
    void SetLuminosity(float value) { luminosity = Engine::Clamp01(value / Scale); }

    // Channels as bytes, or as parts from 0 to 1.
    void SetRGB(int red, int green, int blue) {
        SetRGB(static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255);
    }
    void SetRGB(float red, float green, float blue) { *this = Engine::Color{red, green, blue}; }

    Engine::Color ToColor() const;
    Engine::Color32 ToColor32() const { return Engine::ToColor32(ToColor()); }
    // "H: 120 S: 240 L: 97.5".
    std::string ToText() const;
    std::string ToRGBText() const;

private:
    static constexpr float Scale = 240;
    float hue = 1, saturation = 1, luminosity = 1; // 0 to 1
};

}
