#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {

// Lets fingers reach the elements of the canvas beside it. Switched off, new touches pass by; a drag that runs goes on.
class Raycaster : public Component {
    DESCRIBE(Raycaster, Component)
};

// Turns touches into pointer events for the interface.
namespace Pointers {

// The topmost touchable element at a place of the screen.
Ref<SceneObject> ObjectAt(Vector2 screenPosition);
// How far a finger moves before it drags: as far as a hand may slip in a click, in a small window too.
float DragThreshold();
// The event of a finger that is down; null when it isn't.
PointerEvent* Current(int finger);

}

}
