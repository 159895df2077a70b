#pragma once

#include "engine/ui/RectTransform.h"

namespace Engine {

// A touchable area in the plane, around the object's place.
class BoxCollider2d : public Component {
public:
    Vector2 size{1}, offset{0};

    void Cover(Rect area) {
        size = area.Size();
        offset = area.Center();
    }
    bool Contains(Vector2 worldPoint) const;
    DESCRIBE(BoxCollider2d, Component, size, offset)
};

}
