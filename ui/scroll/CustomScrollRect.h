#pragma once

#include "engine/ui/ScrollRect.h"
#include "ui/scroll/ScrollSettings.h"

namespace Game {

using Engine::PointerEvent;
using Engine::Ref;
using Engine::Vector2;

// Follows the finger step by step, glides along a curve after the release, and comes back when it has been pulled past
// an edge. The engine's own movement is switched off.
class CustomScrollRect : public Engine::ScrollRect {
public:
    bool IsVertical() const { return isVertical; }
    void SetIsVertical(bool value) {
        isVertical = value;
        SetAxes(isHorizontal, isVertical);
    }
    bool IsHorizontal() const { return isHorizontal; }
    void SetIsHorizontal(bool value) {
        isHorizontal = value;
        SetAxes(isHorizontal, isVertical);
    }
    bool IsDragged() const { return isDragged; }
    Engine::RectTransform& DynamicScrollRect() const { return Engine::RectOf(*this); }

    // The place of the content inside the rect.
    Vector2 CurrentDelta() const { return currentDelta; }
    void SetCurrentDelta(Vector2 value) { UpdateScroll(value); }
    virtual void UpdateScroll(Vector2 targetDelta);
    // Moves along the rect's axes. An edge that was passed resists a finger, but not the program.
    enum class Pull { Resisted, Free };
    virtual void UpdateScrollPositions(Vector2 delta, Pull pull);
    void ChangeScrollPosition(Vector2 newDelta, Pull pull = Pull::Free) {
        UpdateScrollPositions(newDelta - currentDelta, pull);
    }
    void SetNormalizedPosition(float value, int axis) override;

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

protected:
    void OnAwake() override;
    void OnDisable() override;
    void Update() override;
    void LateUpdate() override { Component::LateUpdate(); }
    virtual void CheckScrollPosition(float step);
    // Also when nothing has moved, if this is always told; but a listener that moves the content itself, to keep it
    // within limits, hears only of what it has changed.
    void TellScrolled(bool isAlwaysTold);
    // A finger's movement in the content's units, shortened where an edge resists.
    Vector2 Resisted(Vector2 step) const { return step * dragCoeff / resolutionKoeff; }

    Vector2 currentDelta{0}, lastPosition{0};

private:
    void StartGlide();
    void Glide(float step);
    void LeaveDrag();

    float scrollSpeed = 1;
    bool isVertical = true, isHorizontal = false;
    float minScrollPosition = 0;
    float resolutionKoeff = 1, dragCoeff = 1;
    Ref<ScrollSettings> scrollSettings;

    // The running glide: all of its way, and how much of it is done.
    bool isElastic = false;
    Vector2 additionalOffset{0}, lastFrameOffset{0};
    float currentDuration = 0;

    bool isDragged = false, isAcross = false; // a drag across the rect's axis doesn't move it
    Vector2 lastFrameDelta{0};                // the last movement that was told to listeners
    bool isTelling = false;
    DESCRIBE(CustomScrollRect, Engine::ScrollRect, scrollSpeed, isVertical, isHorizontal, minScrollPosition)
};

// A scroll rect for rows that follow the finger past their edges.
class CustomScrollRectHorizontal : public CustomScrollRect {
public:
    CustomScrollRectHorizontal() {
        SetIsVertical(false);
        SetIsHorizontal(true);
    }
    void UpdateScroll(Vector2 targetDelta) override;
    void UpdateScrollPositions(Vector2 delta, Pull pull) override;
    void SetNormalizedPosition(float value, int axis) override { ScrollRect::SetNormalizedPosition(value, axis); }
    void OnPotentialDrag(PointerEvent& event) override;

protected:
    void OnDebugGui() override;
    void CheckScrollPosition(float) override {}

private:
    DESCRIBE(CustomScrollRectHorizontal, CustomScrollRect)
};

}
