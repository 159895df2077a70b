#pragma once

#include "engine/ui/RectTransform.h"

namespace Engine {

// Tells how much room an element wants on an axis; below 0 it has no opinion. `axis` 0 is x.
class ILayoutElement : public Engine::Interface {
public:
    // Works out what the functions below answer. The elements under this one have been asked before.
    virtual void MeasureLayout(int /*axis*/) {}
    virtual float MinimumSize(int /*axis*/) const { return -1; }
    virtual float PreferredSize(int /*axis*/) const { return -1; }
    virtual float FlexibleSize(int /*axis*/) const { return -1; }
    // Among several on one object the highest that has an opinion counts.
    virtual int LayoutPriority() const { return 0; }
};

// Places the elements below it, or its own rectangle.
class ILayoutGroup : public Engine::Interface {
public:
    virtual void ApplyLayout(int axis) = 0;
    // A group that only places itself doesn't make its parent's layout depend on it.
    virtual bool PlacesChildren() const { return true; }
    // Whether the elements below keep sizes of their own.
    virtual bool FollowsSizes() const { return false; }
};

namespace Layout {

// Has the rectangle's layout, and every one above that depends on it, done again before the frame is drawn.
void MarkForRebuild(SceneObject& object);
// The same for the group above an element that has got another size, if it goes by that.
void MarkResized(SceneObject& element);
void RebuildNow(RectTransform& root);
void RebuildMarked();
int CountRebuilds(); // since the start, for tests

float MinimumSize(const SceneObject& object, int axis);
float PreferredSize(const SceneObject& object, int axis);
float FlexibleSize(const SceneObject& object, int axis);

}

ENUMERATION(Corner, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
    LowerRight)

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const Padding&) const = default;
    float Before(int axis) const { return axis == 0 ? left : top; }
    float After(int axis) const { return axis == 0 ? right : bottom; }
    DESCRIBE(Padding, (), left, right, top, bottom)
};

// What rows, columns and grids have in common.
class LayoutGroup : public Component, public ILayoutElement, public ILayoutGroup {
public:
    void SetPadding(Padding value) { Change(padding, value); }

    float MinimumSize(int axis) const override { return minimum[axis]; }
    float PreferredSize(int axis) const override { return preferred[axis]; }
    float FlexibleSize(int axis) const override { return flexible[axis]; }

protected:
    void OnEnable() override { Layout::MarkForRebuild(Owner()); }
    void OnDisable() override { Layout::MarkForRebuild(Owner()); }
    void OnRectChanged() override { Layout::MarkForRebuild(Owner()); }
    void OnChildrenChanged() override { Layout::MarkForRebuild(Owner()); }
    template <class Value> void Change(Value& member, Value value) {
        if (member == value) return;
        member = value;
        Layout::MarkForRebuild(Owner());
    }
    // The active children, except those whose LayoutElement ignores the layout.
    std::vector<RectTransform*> Elements() const;
    // Where the first element starts when all of them need this much.
    float StartOffset(int axis, float needed) const;
    // 0 at the start of the axis, 1 at its end.
    float Alignment(int axis) const;
    // Distances count from the left and from the top.
    static void Place(RectTransform& element, int axis, float start, float size);

    Padding padding;
    Corner childAlignment = Corner::UpperLeft;
    float minimum[2]{}, preferred[2]{}, flexible[2]{};
    DESCRIBE(LayoutGroup, Component, padding, childAlignment)
};

// A row or a column.
class LinearLayoutGroup : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float value) { Change(spacing, value); }
    // Elements share the room that is left over.
    void SetExpandsChildren(bool width, bool height) {
        Change(expandsWidth, width);
        Change(expandsHeight, height);
    }
    // The group sets the elements' sizes; off, they keep their own.
    void SetControlsChildren(bool width, bool height) {
        Change(controlsWidth, width);
        Change(controlsHeight, height);
    }

    void MeasureLayout(int axis) override;
    void ApplyLayout(int axis) override;
    bool FollowsSizes() const override { return !controlsWidth || !controlsHeight; }

protected:
    virtual int MainAxis() const = 0;

private:
    struct Sizes {
        float minimum, preferred, flexible;
    };
    Sizes SizesOf(const RectTransform& element, int axis) const;
    bool Controls(int axis) const { return axis == 0 ? controlsWidth : controlsHeight; }
    bool Expands(int axis) const { return axis == 0 ? expandsWidth : expandsHeight; }

    float spacing = 0;
    bool expandsWidth = true, expandsHeight = true, controlsWidth = true, controlsHeight = true;
    DESCRIBE(LinearLayoutGroup, LayoutGroup, spacing, expandsWidth, expandsHeight, controlsWidth, controlsHeight)
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
    int MainAxis() const override { return 0; }
    DESCRIBE(HorizontalLayoutGroup, LinearLayoutGroup)
};

class VerticalLayoutGroup : public LinearLayoutGroup {
    int MainAxis() const override { return 1; }
    DESCRIBE(VerticalLayoutGroup, LinearLayoutGroup)
};

ENUMERATION(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)

// Cells of one size in rows.
class GridLayoutGroup : public LayoutGroup {
public:
    Vector2 CellSize() const { return cellSize; }
    void SetCellSize(Vector2 value) { Change(cellSize, value); }
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 value) { Change(spacing, value); }
    GridConstraint Constraint() const { return constraint; }
    int ConstraintCount() const { return constraintCount; }

    void MeasureLayout(int axis) override;
    void ApplyLayout(int axis) override;

private:
    int LineAxis() const { return constraint == GridConstraint::FixedRowCount ? 1 : 0; }
    int LineLength() const;
    Vector2 cellSize{100}, spacing{0};
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;
    DESCRIBE(GridLayoutGroup, LayoutGroup, cellSize, spacing, constraint, constraintCount)
};

// Says what room an element wants, over what its content says.
class LayoutElement : public Component, public ILayoutElement {
public:
    void SetMinimumSize(int axis, float value) { Change(axis == 0 ? minimumWidth : minimumHeight, value); }
    void SetPreferredSize(int axis, float value) { Change(axis == 0 ? preferredWidth : preferredHeight, value); }
    float MinimumSize(int axis) const override { return axis == 0 ? minimumWidth : minimumHeight; }
    float PreferredSize(int axis) const override { return axis == 0 ? preferredWidth : preferredHeight; }
    float FlexibleSize(int axis) const override { return axis == 0 ? flexibleWidth : flexibleHeight; }
    int LayoutPriority() const override { return 1; }
    // Left out by the group above.
    bool IgnoresLayout() const { return ignoresLayout; }

protected:
    void OnEnable() override { Layout::MarkForRebuild(Owner()); }
    void OnDisable() override { Layout::MarkForRebuild(Owner()); }

private:
    template <class Value> void Change(Value& member, Value value) {
        if (member == value) return;
        member = value;
        Layout::MarkForRebuild(Owner());
    }
    float minimumWidth = -1, minimumHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1,
          flexibleHeight = -1;
    bool ignoresLayout = false;
    DESCRIBE(LayoutElement, Component, minimumWidth, minimumHeight, preferredWidth, preferredHeight, flexibleWidth,
        flexibleHeight, ignoresLayout)
};

ENUMERATION(FitMode, Unconstrained, MinimumSize, PreferredSize)

// Gives its own rectangle the size that its content wants.
class ContentSizeFitter : public Component, public ILayoutGroup {
public:
    void SetFit(int axis, FitMode value) {
        (axis == 0 ? horizontal : vertical) = value;
        Layout::MarkForRebuild(Owner());
    }
    void ApplyLayout(int axis) override;
    bool PlacesChildren() const override { return false; }

protected:
    void OnEnable() override { Layout::MarkForRebuild(Owner()); }

private:
    FitMode horizontal = FitMode::Unconstrained, vertical = FitMode::Unconstrained;
    DESCRIBE(ContentSizeFitter, Component, horizontal, vertical)
};

ENUMERATION(AspectMode, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent)

// Keeps its rectangle's width in proportion to its height.
class AspectRatioFitter : public Component {
public:
    void SetAspectRatio(float value) {
        aspectRatio = value;
        Fit();
    }

protected:
    void OnEnable() override { Fit(); }
    void OnRectChanged() override { Fit(); }

private:
    void Fit();
    AspectMode mode = AspectMode::None;
    float aspectRatio = 1;
    DESCRIBE(AspectRatioFitter, Component, mode, aspectRatio)
};

}
