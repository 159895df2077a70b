#pragma once

#include "engine/ui/BoxCollider2d.h"

// Objects that follow the size of a rectangle of the interface.
namespace Game {

// Stretches a box of size 1 over the rectangle.
class BoxScaler : public Engine::Component {
protected:
    void OnAwake() override;
    void OnRectChanged() override;

private:
    Engine::Ref<Engine::RectTransform> rect;
    Engine::Ref<Engine::Transform> Box;
    float Depth = 1;
    DESCRIBE(BoxScaler, Engine::Component, rect, Box, Depth)
};

// Keeps a touchable area inside the rectangle.
class BoxCollider2dScaler : public Engine::Component {
public:
    float Left() const { return left; }
    float Top() const { return top; }
    float Right() const { return right; }
    float Bottom() const { return bottom; }
    void SetInsets(float newLeft, float newTop, float newRight, float newBottom) {
        left = newLeft;
        top = newTop;
        right = newRight;
        bottom = newBottom;
        OnRectChanged();
    }

protected:
    void OnRectChanged() override;

private:
    float left = 0, top = 0, right = 0, bottom = 0;
    Engine::Ref<Engine::RectTransform> rect;
    Engine::Ref<Engine::BoxCollider2d> boxCollider;
    DESCRIBE(BoxCollider2dScaler, Engine::Component, left, top, right, bottom, rect, boxCollider)
};

// A component that is often asked for its rectangle, which is null while its object has a plain place.
class BehaviourWrapper : public Engine::Component {
public:
    Engine::RectTransform* rectTransform() const { return dynamic_cast<Engine::RectTransform*>(&GetTransform()); }
    bool HasRectTransform() const { return rectTransform(); }
    DESCRIBE(BehaviourWrapper, Engine::Component)
};

// Whether a notch takes a part of the screen.
namespace DisplayNotch {
bool IsExist();
}
namespace iPhone {
inline bool IsIPhoneX() { return DisplayNotch::IsExist(); }
}

// The screen's size as it was when first asked for.
namespace ScreenSizeHelper {
int Width();
int Height();
}

}
