#pragma once

#include "engine/ui/BoxCollider2d.h"

// Objects that follow the size of a rectangle of the interface.
namespace Game {

// Scales its own object as the rectangle grows from a reference size.
class RectObjectScaler : public Engine::Component {
protected:
    void OnRectChanged() override;

private:
    Engine::Ref<Engine::RectTransform> rect;
    Engine::Vector2 referenceSize{1};
    DESCRIBE(RectObjectScaler, Engine::Component, rect, referenceSize)
};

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
