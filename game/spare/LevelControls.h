#pragma once

#include "engine/core/Callback.h"

// What else can be done to the picture that is being played.
namespace Game::LevelControls {

// Takes all pieces out of the picture again.
void ClearProgress();
// Lets a finished picture come together once more, in the order in which its pieces were placed.
void ShowFillingPuzzle(Engine::Action callback);

}
