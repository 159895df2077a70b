#pragma once

#include <optional>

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
    CustomScrollRect() { SetAxes(false, true); }
    bool IsDragged() const { return isDragging; }
    void StopMovement() override;

    // The place of the content inside the rect, whoever has put it there.
    virtual Vector2 CurrentDelta() const { return content ? content->AnchoredPosition() : Vector2(0); }
    void SetCurrentDelta(Vector2 value) { UpdateScroll(value); }
    virtual void UpdateScroll(Vector2 targetDelta);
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
    // Moves along the rect's axes. An edge that was passed resists.
    void UpdateScrollPositions(Vector2 delta);

private:
    void Glide(float step);
    void FollowWheel(float step);
    void LeaveDrag();

    float scrollSpeed = 1, minScrollPosition = 0, dragCoeff = 1;
    Ref<ScrollSettings> scrollSettings;

    // The running glide: all of its way, and how much of it is done. For the wheel, what is left of its way.
    bool isElastic = false;
    Vector2 additionalOffset{0}, lastFrameOffset{0};
    float currentDuration = 0;

    bool isAcross = false;           // a drag across the rect's axis doesn't move it
    std::optional<Vector2> lastDrag; // where the finger was; nested rects may each pass on the same movement
    Vector2 lastFrameDelta{0};       // the last movement that was told to listeners
    DESCRIBE(CustomScrollRect, Engine::ScrollRect, scrollSpeed, minScrollPosition)
};

}
