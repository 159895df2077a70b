#include "game/board/Palette.h"

#include <cmath>

#include "engine/assets/Template.h"

namespace Game {

using Engine::Color;

Color Palette::DarkColor() {
    static const Color color = Engine::Template::ReadColor("@night");
    return color;
}

Color Palette::LightColor() {
    static const Color color = Engine::Template::ReadColor("@lilac");
    return color;
}

// How much light comes from a colour, and a little that every screen reflects. The eye hardly sees blue. Red counts
// less for some eyes and more for others; this is the middle, with which all of them read every picture.
static float LightOf(Color color) {
    auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b) + 0.05f;
}

Color Palette::InkOn(Color piece) {
    float light = LightOf(piece);
    return LightOf(Color::White) / light > light / LightOf(DarkColor()) ? Color::White : DarkColor();
}

}
