#pragma once

#include "engine/core/Type.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// The point of a rectangle that sits at the object's place. Rows count from below.
ENUMERATION(Anchor, LowerLeft, LowerCenter, LowerRight, MiddleLeft, MiddleCenter, MiddleRight, UpperLeft, UpperCenter,
    UpperRight)

// How far the point lies from the lower left corner, in parts of the size: 0, a half or 1.
inline Vector2 PartOf(Anchor anchor) { return {int(anchor) % 3 * 0.5f, int(anchor) / 3 * 0.5f}; }
// A rectangle of this size around the object's place.
inline Rect Place(Anchor anchor, Vector2 size) {
    Vector2 corner = -PartOf(anchor) * size;
    return {corner.x, corner.y, size.x, size.y};
}

}
