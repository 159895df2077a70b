#pragma once

#include "engine/core/Math.h"

// The colours of the board, which come from the resource "Palette" as all others of the game.
namespace Game::Palette {

Engine::Color DarkColor();
inline Engine::Color ThemeColor() { return DarkColor(); }
Engine::Color LightColor();
// Of the edge around pieces that would vanish on a light ground.
inline constexpr Engine::Color PolygonDarkBorderColor{0.7f, 0.7f, 0.7f, 1};

// What a number on a piece is written in: white or dark, whichever stands out more.
Engine::Color InkOn(Engine::Color piece);

}
