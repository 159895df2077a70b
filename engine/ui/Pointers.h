#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {

// Lets fingers reach the elements of the canvas beside it. Switched off, new touches pass by; a drag that runs goes on.
class Raycaster : public Component {
    DESCRIBE(Raycaster, Component)
};

// Lies over all the rest while it is there, as a popup does. What comes by itself takes no click at once, and what goes
// by itself leaves none behind: both were meant for what people saw before.
class Interruption : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
    DESCRIBE(Interruption, Component)
};

// Turns touches into pointer events for the interface.
namespace Pointers {

// The topmost touchable element at a place of the screen.
Ref<SceneObject> ObjectAt(Vector2 screenPosition);
// The event of a finger that is down; null when it isn't.
PointerEvent* Current(int finger);

}

}
