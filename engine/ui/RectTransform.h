#pragma once

#include <array>
#include <vector>

#include "engine/scene/Transform.h"

namespace Engine {

// A place that is a rectangle. Its edges are tied to points of the parent's rectangle, the anchors, given from 0 to 1.
// sizeDelta is how much larger it is than the space between them, and anchoredPosition how far its pivot lies from the
// same point of that space.
class RectTransform : public Transform {
public:
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }
    Vector2 AnchoredPosition() const { return anchoredPosition; }
    Vector2 SizeDelta() const { return sizeDelta; }
    void SetAnchorMin(Vector2 value) { SetRect(anchorMin, value); }
    void SetAnchorMax(Vector2 value) { SetRect(anchorMax, value); }
    void SetAnchors(Vector2 minimum, Vector2 maximum) {
        SetAnchorMin(minimum);
        SetAnchorMax(maximum);
    }
    void SetPivot(Vector2 value) { SetRect(pivot, value); }
    void SetAnchoredPosition(Vector2 value);
    void SetSizeDelta(Vector2 value) { SetRect(sizeDelta, value); }
    // How far the lower left and upper right corners lie from their anchors.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    Vector2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vector2(1) - pivot); }
    void SetOffsetMin(Vector2 value);
    void SetOffsetMax(Vector2 value);
    // Gives the rectangle this length on an axis (0 is x), whatever its anchors.
    void SetSize(int axis, float length);
    // Fills the parent.
    void Stretch();

    // Around the pivot, in its own space.
    Rect GetRect() const;
    Vector2 Size() const;
    // Lower left, upper left, upper right, lower right, in the world.
    std::array<Vector3, 4> WorldCorners() const;
    bool Contains(Vector2 worldPoint) const;

    void SetLocalPosition(Vector3 value) override;

    // For the layout pass: tells the components on every rectangle whose size has changed since the last call.
    static void TellChanges();

protected:
    void Settle() const override;
    void OnAwake() override;
    void MarkParentChanged() override;

private:
    void SetRect(Vector2& member, Vector2 value);
    void MarkChanged();
    Vector2 ParentSize() const { return ParentRect() ? ParentRect()->Size() : Vector2(0); }
    RectTransform* ParentRect() const { return dynamic_cast<RectTransform*>(ParentTransform()); }

    Vector2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, anchoredPosition{0}, sizeDelta{100};
    mutable Vector2 size{0};
    Vector2 toldSize{-1};
    mutable bool isSettled = false;
    bool isListed = false;
    DESCRIBE(RectTransform, Transform, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)
};

// The rectangle of a component's object. A plain place gives way to a new one, and with it go the handles and tweens on
// it; so whoever makes an element in code asks for its rectangle first, or the first drawing does.
RectTransform& RectOf(const Component& component);
RectTransform& RectOf(SceneObject& object);

}
