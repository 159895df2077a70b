#pragma once

#include "ui/scroll/DragWidgets.h"
#include "ui/scroll/NestedScrollRects.h"

// Other lists that follow the finger, and what stands beside them.
namespace Game {

// A row that follows the finger past its edges. It tells every movement, also one that leads nowhere.
class CustomScrollRectHorizontal : public CustomScrollRect {
public:
    CustomScrollRectHorizontal() { SetAxes(true, false); }
    Vector2 CurrentDelta() const override { return content ? Vector2(content->LocalPosition()) : Vector2(0); }
    void UpdateScroll(Vector2 targetDelta) override;
    void SetNormalizedPosition(float value, int axis) override { ScrollRect::SetNormalizedPosition(value, axis); }

protected:
    void OnDebugGui() override;
    void CheckScrollPosition(float) override {}

private:
    Vector2 lastTold{0};
    bool isTelling = false;
    DESCRIBE(CustomScrollRectHorizontal, CustomScrollRect)
};

class ScrollCustomRectEx : public NestedScrollRect<CustomScrollRect> {
    DESCRIBE(ScrollCustomRectEx, CustomScrollRect)
};

// Knows, too, for how long somebody has dragged.
class TimedScrollRectHandler : public ScrollRectHandler {
public:
    float LastTouchDuration() const { return lastTouchDuration; } // seconds
    void SetLastTouchDuration(float value) { lastTouchDuration = value; }
    void OnBeginDrag(PointerEvent& event) override;

protected:
    void Update() override;

private:
    float lastTouchDuration = 0;
    DESCRIBE(TimedScrollRectHandler, ScrollRectHandler)
};

// Logs every change of its rectangle's size beside that of the watched one.
class ScrollViewContent : public Engine::Component {
protected:
    void OnRectChanged() override;

private:
    Ref<Engine::RectTransform> rectTransform;
    DESCRIBE(ScrollViewContent, Engine::Component, rectTransform)
};

}
