/*
 * Tests a world point against a box in the object's own space; the border counts as inside.
 */
#include "engine/ui/BoxCollider2d.h"

namespace Engine {

DESCRIBED(BoxCollider2d)

bool BoxCollider2d::Contains(Vector2 worldPoint) const {
    Vector2 away = glm::abs(Vector2(GetTransform().ToLocal({worldPoint, GetTransform().Position().z})) - offset);
    return away.x <= size.x / 2 && away.y <= size.y / 2;
}

}
