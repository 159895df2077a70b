/*
 * Scrolls a content rectangle inside a view by finger, wheel, inertia and scrollbars. Drags place
 * the content directly, while the wheel normally only sets a velocity that LateUpdate plays out.
 * LateUpdate also pulls overhanging content back, measures the speed of a drag for the throw after
 * it, and tells scrollbars and listeners once something has moved. Limits are compared in the
 * view's own space, through the overhang: the correction that would bring the content back to its
 * edge.
 */
#include "engine/ui/ScrollRect.h"

#include <cmath>

#include "engine/core/Time.h"
#include "engine/ui/Canvas.h"

namespace Engine {

DESCRIBED(ScrollRect)
DESCRIBED(Scrollbar)

void ScrollRect::OnEnable() {
    // Whatever way the content made while this was disabled must not count as movement.
    lastPosition = content ? content->AnchoredPosition() : Vector2(0);
    for (int axis : {0, 1}) FollowScrollbar(axis);
}
void ScrollRect::OnDisable() {
    isDragging = false;
    StopMovement();
}

void ScrollRect::SetScrollbar(int axis, Ref<Scrollbar> value) {
    (axis == 0 ? horizontalScrollbar : verticalScrollbar) = value;
    if (IsActiveAndEnabled()) FollowScrollbar(axis);
}

void ScrollRect::FollowScrollbar(int axis) {
    auto bar = GetScrollbar(axis);
    if (!bar) return;
    Listen(bar->OnValueChanged, [=, this](float value) {
        if (GetScrollbar(axis) != bar) return; // another one has taken its place
        // Otherwise leftover speed would carry the content away from where the bar has put it.
        StopMovement();
        SetNormalizedPosition(BarValue(value, axis), axis);
    });
}

// The box around all four corners, so turned or scaled content is measured as it appears in the
// view.
Rect ScrollRect::OwnContentRect() const {
    if (!content) return {};
    const RectTransform& view = Viewport();
    Vector2 low(1e30f), high(-1e30f);
    for (Vector3 corner : content->WorldCorners()) {
        Vector2 place = view.ToLocal(corner);
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Content shorter than the view is treated as filling it, with the missing length shared out by
// the pivot. For 300 in a view of 400 and pivot 1, the start moves down by 100, so the content
// rests at the upper end.
Rect ScrollRect::ContentRect() const {
    if (!content) return {};
    Rect rect = OwnContentRect(), seen = ViewRect();
    for (int axis : {0, 1}) {
        float& start = axis == 0 ? rect.x : rect.y;
        float& length = axis == 0 ? rect.width : rect.height;
        float missing = (axis == 0 ? seen.width : seen.height) - length;
        if (missing > 0) {
            start -= missing * content->Pivot()[axis];
            length += missing;
        }
    }
    return rect;
}

// What must be added after a move by delta to close the gap at an edge. With a view from 0 to 100
// and content from -50 to 150, a move of 70 puts the low edge at 20 and gives -20. An axis that
// doesn't scroll gives 0.
Vector2 ScrollRect::OverhangAfter(Vector2 delta) const {
    Vector2 overhang(0);
    if (movement == ScrollMovement::Unrestricted || !content) return overhang;
    Rect inner = WholeRect(), view = ViewRect();
    auto along = [](float low, float high, float viewLow, float viewHigh, float move) {
        if (low + move > viewLow) return viewLow - (low + move);
        if (high + move < viewHigh) return viewHigh - (high + move);
        return 0.0f;
    };
    if (horizontal) overhang.x = along(inner.x, inner.XMax(), view.x, view.XMax(), delta.x);
    if (vertical) overhang.y = along(inner.y, inner.YMax(), view.y, view.YMax(), delta.y);
    return overhang;
}

// Softens a pull past the edge: in a view of 400, an overhang of 100 shows as about 48 and one of
// 1000 as about 232. It approaches the view's size without reaching it, and keeps the sign.
float ScrollRect::Rubber(float overhang, float viewSize) const {
    return (1 - 1 / (std::abs(overhang) * 0.55f / viewSize + 1)) * viewSize * (overhang < 0 ? -1.0f : 1.0f);
}

void ScrollRect::SetContentPosition(Vector2 value) {
    if (!horizontal) value.x = content->AnchoredPosition().x;
    if (!vertical) value.y = content->AnchoredPosition().y;
    content->SetAnchoredPosition(value);
}

// Moves the content without a trace: a running drag goes on from the shifted start, and the speed
// measurement sees no jump.
void ScrollRect::ShiftContent(Vector2 by) {
    content->SetAnchoredPosition(content->AnchoredPosition() + by);
    contentStart += by;
    lastPosition += by;
}

void ScrollRect::Catch(PointerEvent& event) {
    constexpr float restingSpeed = 200; // units a second; a slower one can be clicked
    // Speed must be read before StopMovement. A touch on fast content only catches it, and isn't a
    // click on what happened to pass by.
    if (!isScrolledByWheel && glm::length(velocity) > restingSpeed) event.canClick = false;
    StopMovement();
}

void ScrollRect::OnPotentialDrag(PointerEvent& event) {
    if (event.button == PointerButton::Left) Catch(event);
}

void ScrollRect::OnBeginDrag(PointerEvent& event) {
    if (event.button != PointerButton::Left || !content) return;
    pointerStart = Viewport().ToLocal({event.WorldPosition(), 0});
    contentStart = content->AnchoredPosition();
    isDragging = true;
    finger = event.pointer;
    sincePress = Time::UnscaledNow() - event.pressTime;
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (!isDragging || event.pointer != finger || !content) return;
    Vector2 pointer = Viewport().ToLocal({event.WorldPosition(), 0});
    // Counted from the start of the drag rather than from the last frame, so corrections at the
    // edge don't add up and the content meets the finger again on the way back.
    Vector2 position = contentStart + pointer - pointerStart;
    Vector2 overhang = OverhangAfter(position - content->AnchoredPosition());
    // First back to the edge, then out again by the softened part: an overhang of -100 in a view
    // of 400 ends about 48 past the edge.
    position += overhang;
    if (movement == ScrollMovement::Elastic) {
        Rect view = ViewRect();
        if (overhang.x != 0) position.x -= Rubber(overhang.x, view.width);
        if (overhang.y != 0) position.y -= Rubber(overhang.y, view.height);
    }
    SetContentPosition(position);
}

// The velocity measured during the drag is left in place here, and LateUpdate turns it into the
// throw.
void ScrollRect::OnEndDrag(PointerEvent& event) {
    if (event.pointer != finger) return;
    isDragging = false;
    if (event.canClick) StopMovement(); // a click that has slipped throws nothing
}

// False hands the wheel on to an outer handler. Half a unit of excess is put down to rounding and
// doesn't count as something to scroll.
bool ScrollRect::IsMovedByWheel(const PointerEvent& event) const {
    if (!horizontal && event.IsWheelSideways()) return false;
    if (!content || movement == ScrollMovement::Unrestricted) return content && (horizontal || vertical);
    Rect inner = WholeRect(), view = ViewRect();
    return (horizontal && inner.width > view.width + 0.5f) || (vertical && inner.height > view.height + 0.5f);
}

Vector2 ScrollRect::WheelWay(const PointerEvent& event, Vector2 rest) const {
    // Turned down or to the right, the wheel scrolls on. Most mice have only one, so it moves a row sideways too.
    Vector2 onwards(event.wheel.x, -event.wheel.y);
    if (vertical != horizontal)
        onwards = Vector2(horizontal, vertical) * (event.IsWheelSideways() ? onwards.x : onwards.y);
    Vector2 way = rest + Vector2(-onwards.x, onwards.y) * scrollSensitivity;
    // Cuts the way at the edge: a step of 30 with only 20 left becomes 20.
    return way + OverhangAfter(way);
}

void ScrollRect::OnWheel(PointerEvent& event) {
    if (isDragging) return;
    if (!IsMovedByWheel(event)) {
        // The search starts at the parent, or it would find this object again.
        SendTo(FindHandler<IWheelHandler>(Owner().Parent()), &IWheelHandler::OnWheel, event);
        return;
    }
    // Under exponential decay, a velocity of way * WheelHaste covers exactly that way in the end.
    // Dividing gives back what is still to go, so quick turns of the wheel add up; a throw from a
    // drag counts as no rest and is replaced.
    Vector2 way = WheelWay(event, isScrolledByWheel ? velocity / WheelHaste : Vector2(0));
    if (!HasInertia()) return SetContentPosition(content->AnchoredPosition() + way);
    velocity = way * WheelHaste;
    isScrolledByWheel = true;
}

void ScrollRect::LateUpdate() {
    if (!content) return;
    float step = Time::UnscaledDelta();
    Vector2 overhang = OverhangAfter({0, 0}), position = content->AnchoredPosition();
    if (!isDragging && step > 0 && (overhang != Vector2(0) || velocity != Vector2(0))) {
        for (int axis : {0, 1}) {
            if (movement == ScrollMovement::Elastic && overhang[axis] != 0) {
                // An overhanging axis is drawn to its edge instead of coasting. The two thresholds
                // below end the motion, which would otherwise creep on.
                position[axis] =
                    SmoothDamp(position[axis], position[axis] + overhang[axis], velocity[axis], elasticity, 1e9f, step);
                if (std::abs(velocity[axis]) < 1) velocity[axis] = 0;
                if (velocity[axis] == 0 && std::abs(overhang[axis]) < 0.5f)
                    position[axis] = content->AnchoredPosition()[axis] + overhang[axis];
            } else if (HasInertia()) {
                float before = velocity[axis];
                // Both forms depend on elapsed time alone, so two half steps slow the content as
                // much as one whole step.
                velocity[axis] *= isScrolledByWheel ? std::exp(-WheelHaste * step) : std::pow(decelerationRate, step);
                if (std::abs(velocity[axis]) < 1) velocity[axis] = 0;
                // For the wheel this is the exact way covered while slowing down. It includes the
                // rest when the speed has just been cut to 0, so the content arrives where
                // WheelWay meant it to.
                position[axis] += isScrolledByWheel ? (before - velocity[axis]) / WheelHaste : velocity[axis] * step;
            } else {
                velocity[axis] = 0;
            }
        }
        if (movement == ScrollMovement::Clamped) position += OverhangAfter(position - content->AnchoredPosition());
        SetContentPosition(position);
    }
    if (velocity == Vector2(0)) isScrolledByWheel = false;
    // Needs lastPosition from the frame before, so it must run ahead of the update below. Blending
    // evens out jerky fingers: a step of 0.016 takes over 16 percent of the new speed.
    if (isDragging && HasInertia() && step > 0)
        velocity = Lerp(velocity, (content->AnchoredPosition() - lastPosition) / StepTime(step), step * 10);

    Rect inner = ContentRect(), view = ViewRect();
    if (inner == lastContent && view == lastView && content->AnchoredPosition() == lastPosition) return;
    lastContent = inner;
    lastView = view;
    lastPosition = content->AnchoredPosition();
    TellMoved();
}

void ScrollRect::TellMoved() {
    Rect whole = WholeRect(), view = ViewRect();
    for (int axis : {0, 1})
        if (auto bar = GetScrollbar(axis)) {
            float length = axis == 0 ? whole.width : whole.height, seen = axis == 0 ? view.width : view.height;
            // The handle shows the visible share: 200 of 800 gives 0.25, and content without
            // length fills the bar.
            bar->SetSize(length > 0 ? seen / length : 1);
            bar->SetValue(BarValue(NormalizedPosition(axis), axis));
        }
    OnValueChanged(NormalizedPosition());
}

// 0 when the low edges meet, 1 when the high ones do. A view starting at 0 with 300 hidden and
// content starting at -150 gives 0.5. Overhang leads outside 0 to 1, and with nothing hidden the
// division is avoided.
float ScrollRect::NormalizedPosition(int axis) const {
    Rect inner = ContentRect(), view = ViewRect();
    float hidden = axis == 0 ? inner.width - view.width : inner.height - view.height;
    float before = axis == 0 ? view.x - inner.x : view.y - inner.y;
    if (hidden <= 0.001f) return before > 0 ? 1.0f : 0.0f;
    return before / hidden;
}

void ScrollRect::SetNormalizedPosition(float value, int axis) {
    if (!content) return;
    // Pending layout may still change the content's size, which the hidden length depends on.
    Canvas::UpdateAll();
    Rect inner = ContentRect(), view = ViewRect();
    float hidden = axis == 0 ? inner.width - view.width : inner.height - view.height;
    // Where the low edge has to lie: with the view at 0, 300 hidden and a value of 0.5, at -150.
    // The content then moves by the difference from its present edge.
    float start = axis == 0 ? view.x - value * hidden : view.y - value * hidden;
    Vector2 position = content->AnchoredPosition();
    position[axis] += start - (axis == 0 ? inner.x : inner.y);
    if (std::abs(position[axis] - content->AnchoredPosition()[axis]) > 0.01f) content->SetAnchoredPosition(position);
}

void Scrollbar::Place() {
    if (!handle) return;
    Vector2 low(0), high(1);
    int axis = isVertical ? 1 : 0;
    // The handle travels only over the space it leaves free: value 0.5 and size 0.2 give 0.4 to
    // 0.6. Across the bar it keeps the full width.
    low[axis] = value * (1 - size);
    high[axis] = low[axis] + size;
    handle->SetAnchors(low, high);
}

void Scrollbar::Follow(PointerEvent& event) {
    Rect rect = RectOf(*this).GetRect();
    Vector2 place = RectOf(*this).ToLocal({event.WorldPosition(), 0});
    float part = isVertical ? (place.y - rect.y) / rect.height : (place.x - rect.x) / rect.width;
    // The inverse of Place, with the handle's middle under the finger: part 0.7 and size 0.2 give
    // 0.75, which puts the handle at 0.6 to 0.8. A handle that fills the bar can't move, and would
    // divide by 0.
    float wanted = size < 1 ? Clamp01((part - size / 2) / (1 - size)) : 0;
    if (wanted == value) return;
    SetValue(wanted);
    OnValueChanged(value);
}

}
