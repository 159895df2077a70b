#pragma once

#include "engine/core/Math.h"

// The darkest and the lightest colour of the game, and the colour of the edge around pieces that would vanish on a
// light ground.
namespace Game::Palette {

inline constexpr Engine::Color DarkColor{0.004f, 0, 0.133f, 1}, ThemeColor = DarkColor;
inline constexpr Engine::Color PolygonDarkBorderColor{0.7f, 0.7f, 0.7f, 1};
inline constexpr Engine::Color LightColor{0.89f, 0.886f, 0.945f, 1};

}
