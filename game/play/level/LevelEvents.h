#pragma once

#include "engine/core/Event.h"

// What happens around the level, for those in this room who don't know the classes that raise it.
namespace Game {

class GameController;
class Gameplay;

struct GameControllerEvents {
    static inline Engine::EventOf<GameController> OnResultShown, OnPuzzleTouchBeganEvent;
};

struct GameplayEvents {
    static inline Engine::EventOf<Gameplay> OnButtonsShowStart, OnSideHintPressed, OnScreenHide;
};

}
