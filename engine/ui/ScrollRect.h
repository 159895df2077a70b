#pragma once

#include "engine/core/Event.h"
#include "engine/ui/PointerEvent.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

class Scrollbar;

ENUMERATION(ScrollMovement, Unrestricted, Elastic, Clamped)

// Moves its content under the finger, lets it glide after the release and pulls it back at the edges. Everything it
// does can be replaced by classes that derive from it; switched off, it doesn't scroll.
class ScrollRect : public Component,
                   public IPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IWheelHandler {
public:
    // Raised in the late update of a frame in which the position or the sizes have changed.
    EventOf<ScrollRect, Vector2> OnValueChanged;

    Ref<RectTransform> Content() const { return content; }
    void SetContent(Ref<RectTransform> value) { content = value; }
    // The part that is seen; the component's own rectangle when there is none.
    RectTransform& Viewport() const { return viewport ? *viewport : RectOf(*this); }
    void SetViewport(Ref<RectTransform> value) { viewport = value; }
    bool MovesHorizontally() const { return horizontal; }
    bool MovesVertically() const { return vertical; }
    void SetAxes(bool movesHorizontally, bool movesVertically) {
        horizontal = movesHorizontally;
        vertical = movesVertically;
    }
    bool HasInertia() const { return inertia && !isInertiaSuspended; }
    void SetInertia(bool value) { inertia = value; }
    // For whoever moves the content for a while.
    void SuspendInertia(bool value) { isInertiaSuspended = value; }
    // What is left of the speed after a second.
    float DecelerationRate() const { return decelerationRate; }
    void SetDecelerationRate(float value) { decelerationRate = value; }
    Ref<Scrollbar> GetScrollbar(int axis) const { return axis == 0 ? horizontalScrollbar : verticalScrollbar; }
    void SetScrollbar(int axis, Ref<Scrollbar> value);

    Vector2 Velocity() const { return velocity; } // units a second
    void SetVelocity(Vector2 value) { velocity = value; }
    virtual void StopMovement() {
        velocity = {0, 0};
        isScrolledByWheel = false;
    }
    bool IsDragging() const { return isDragging; }
    // The content was pulled past its end. Let go, it comes back by itself.
    bool IsPastEnd() const { return glm::length(OverhangAfter({0, 0})) > 0.5f; }

    // Moves the content without a jump for the finger or the glide, when something was added or taken away at its
    // start.
    void ShiftContent(Vector2 by);

    // 0 at the left and at the bottom, 1 at the right and at the top. Setting it moves the content at once;
    // a glide goes on from there, unless StopMovement ends it.
    Vector2 NormalizedPosition() const { return {NormalizedPosition(0), NormalizedPosition(1)}; }
    virtual float NormalizedPosition(int axis) const;
    virtual void SetNormalizedPosition(float value, int axis);

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;
    virtual void SetContentPosition(Vector2 value);
    void TellMoved(); // the scrollbars and all who listen
    // How far the content, moved by `delta`, would leave the view.
    Vector2 OverhangAfter(Vector2 delta) const;
    // In the view's space. Content smaller than the view counts as filling it, so that it rests at its pivot's side.
    Rect ContentRect() const;
    Rect OwnContentRect() const; // as large as it is
    // The same with what isn't there yet but will come as soon as it is scrolled to. The content ends at its edges.
    virtual Rect WholeRect() const { return ContentRect(); }
    Rect ViewRect() const { return Viewport().GetRect(); }
    // Where the scrollbar stands for a position, and the other way round.
    virtual float BarValue(float position, int /*axis*/) const { return position; }
    // How far the content follows a finger that has pulled it past an edge.
    virtual float Rubber(float overhang, float viewSize) const;

    // The speed at which a notch of the wheel sets out, for each unit of its way. It slows down so that it ends there.
    static constexpr float WheelHaste = 14;
    // Where the wheel leads, within the edges; `rest` is what is still to go from its last notches.
    Vector2 WheelWay(const PointerEvent& event, Vector2 rest) const;
    // Whether there is more to see than fits, and the wheel wasn't turned sideways over what goes only up and down. If
    // not, it is for whatever lies around.
    bool IsMovedByWheel(const PointerEvent& event) const;

    // Stops the content. A press that does that to a thrown one is no click on what happens to be there.
    void Catch(PointerEvent& event);
    // How long the content's last step has taken: this frame, or since the press when a drag has just begun.
    float StepTime(float frame) { return std::max(frame, std::exchange(sincePress, 0.0f)); }

    Ref<RectTransform> content, viewport;
    Vector2 velocity{0}, lastPosition{0}; // where the content was in the last frame
    float sincePress = 0;                 // seconds, in the frame in which a drag begins
    bool isScrolledByWheel = false, isDragging = false;

private:
    void FollowScrollbar(int axis);

    bool horizontal = true, vertical = true, inertia = true, isInertiaSuspended = false;
    ScrollMovement movement = ScrollMovement::Elastic;
    float elasticity = 0.1f, decelerationRate = 0.135f, scrollSensitivity = 250;
    Ref<Scrollbar> horizontalScrollbar, verticalScrollbar;
    int finger = 0; // that drags
    Vector2 pointerStart{0}, contentStart{0};
    Rect lastContent, lastView;
    DESCRIBE(ScrollRect, Component, content, viewport, horizontal, vertical, inertia, movement, elasticity,
        decelerationRate, scrollSensitivity, horizontalScrollbar, verticalScrollbar)
};

// Shows which part of something is seen, and moves it.
class Scrollbar : public Component, public IPressHandler, public IDragHandler {
public:
    EventOf<Scrollbar, float> OnValueChanged; // by the player

    float Value() const { return value; }
    void SetValue(float newValue) {
        value = Clamp01(newValue);
        Place();
    }
    float Size() const { return size; }
    void SetSize(float newSize) {
        size = Clamp01(newSize);
        Place();
    }

    void OnPointerDown(PointerEvent& event) override { Follow(event); }
    void OnDrag(PointerEvent& event) override { Follow(event); }

protected:
    void OnEnable() override { Place(); }

private:
    void Place();
    void Follow(PointerEvent& event);
    Ref<RectTransform> handle;
    bool isVertical = false;
    float value = 0, size = 0.2f;
    DESCRIBE(Scrollbar, Component, handle, isVertical, value, size)
};

}
