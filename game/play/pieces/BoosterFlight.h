#pragma once

#include "engine/animation/Tween.h"
#include "game/board/Polygon.h"
#include "game/board/Puzzle.h"
#include "game/play/pieces/BoosterHelperSettings.h"

namespace Game {

// Begins to carry a piece that lies on the board's object to its place in the picture, in a bow, and gives it its size
// on the way.
Engine::Tween FlyToPlace(Polygon& piece, Puzzle& board, Engine::Ref<BoosterHelperSettings> settings);

}
