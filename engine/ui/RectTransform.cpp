/*
 * Keeps a rectangle's size and local position as values worked out on demand from its anchors,
 * pivot and offsets. A setter that can alter the size marks the rectangle and the rectangles below
 * it as unsettled; the next read settles them, parents first. Marked rectangles also enter one
 * shared list, which TellChanges empties to inform components, and a plain shift of the anchored
 * position skips all of that.
 */
#include "engine/ui/RectTransform.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Layout.h"

namespace Engine {

DESCRIBED(RectTransform)

static std::vector<Ref<RectTransform>>& Changed() {
    static std::vector<Ref<RectTransform>> changed;
    return changed;
}

void RectTransform::SetRect(Vector2& member, Vector2 value) {
    if (member == value) return;
    member = value;
    MarkChanged();
}

// The shift is right for a settled rectangle and harmless for an unsettled one, since Settle
// writes x and y anew.
void RectTransform::SetAnchoredPosition(Vector2 value) {
    if (anchoredPosition == value) return;
    // The size stays, so what lies below needs no new one.
    localPosition += Vector3(value - anchoredPosition, 0);
    anchoredPosition = value;
    MarkMoved();
}

// Everything below may depend on this size. An unsettled rectangle has only unsettled ones below it, so the walk ends
// there.
void RectTransform::MarkChanged() {
    MarkMoved();
    // Listing comes before the early return, and the flag keeps a rectangle from standing in the
    // list twice.
    if (!std::exchange(isListed, true)) Changed().push_back(this);
    if (!std::exchange(isSettled, false)) return;
    for (SceneObject* child : Owner().Children())
        if (auto* rect = dynamic_cast<RectTransform*>(&child->GetTransform())) rect->MarkChanged();
}

// Asking the parent for its size settles it first. In a parent of 200 by 100 with its pivot in the
// middle, anchors 0 to 1 and a sizeDelta of -20 give 180 by 80, placed at (0, 0). Without a parent
// rectangle the size is sizeDelta itself.
void RectTransform::Settle() const {
    if (isSettled) return;
    const RectTransform* parent = ParentRect();
    Vector2 space = parent ? parent->Size() : Vector2(0), corner = parent ? -parent->pivot * space : Vector2(0);
    size = (anchorMax - anchorMin) * space + sizeDelta;
    Vector2 place = corner + (anchorMin + (anchorMax - anchorMin) * pivot) * space + anchoredPosition;
    localPosition.x = place.x;
    localPosition.y = place.y;
    isSettled = true;
}

// x and y go through anchoredPosition, because the next Settle would overwrite them in
// localPosition; z has no anchor and is stored directly.
void RectTransform::SetLocalPosition(Vector3 value) {
    Vector3 before = LocalPosition();
    if (value.z != before.z) {
        localPosition.z = value.z;
        MarkMoved();
    }
    SetAnchoredPosition(anchoredPosition + Vector2(value) - Vector2(before));
}

// Moving the pivot along keeps the upper right corner in place. With pivot 0.5, sizeDelta 100 and
// position 0, raising the offset from -50 to -30 gives sizeDelta 80 and position 10, so OffsetMax
// stays 50.
void RectTransform::SetOffsetMin(Vector2 value) {
    Vector2 difference = value - OffsetMin();
    SetSizeDelta(sizeDelta - difference);
    SetAnchoredPosition(anchoredPosition + difference * (Vector2(1) - pivot));
}

void RectTransform::SetOffsetMax(Vector2 value) {
    Vector2 difference = value - OffsetMax();
    SetSizeDelta(sizeDelta + difference);
    SetAnchoredPosition(anchoredPosition + difference * pivot);
}

void RectTransform::SetSize(int axis, float length) {
    Vector2 value = sizeDelta;
    value[axis] = length - ParentSize()[axis] * (anchorMax[axis] - anchorMin[axis]);
    SetSizeDelta(value);
}

void RectTransform::Stretch() {
    SetAnchors({0, 0}, {1, 1});
    SetSizeDelta({0, 0});
    SetAnchoredPosition({0, 0});
}

Vector2 RectTransform::Size() const {
    Settle();
    return size;
}

Rect RectTransform::GetRect() const {
    Vector2 extent = Size(), corner = -pivot * extent;
    return {corner.x, corner.y, extent.x, extent.y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    Rect rect = GetRect();
    return {ToWorld({rect.x, rect.y, 0}), ToWorld({rect.x, rect.YMax(), 0}), ToWorld({rect.XMax(), rect.YMax(), 0}),
        ToWorld({rect.XMax(), rect.y, 0})};
}

bool RectTransform::Contains(Vector2 worldPoint) const {
    return GetRect().Contains(Vector2(ToLocal({worldPoint, Position().z})));
}

void RectTransform::OnAwake() {
    toldSize = Vector2(-1); // whoever sleeps hears nothing
    MarkParentChanged();
}
void RectTransform::MarkParentChanged() {
    isSettled = true; // so that the mark reaches everything below
    MarkChanged();
}

void RectTransform::TellChanges() {
    // Those who hear of a change often make the next one.
    for (int round = 0; round < 10 && !Changed().empty(); round++) {
        // Taking the whole list out lets handlers add to a fresh one during the loop. What is
        // still listed after the last round waits for the next call.
        for (const auto& rect : std::exchange(Changed(), {})) {
            if (!rect) continue;
            rect->isListed = false;
            Vector2 now = rect->Size();
            if (std::exchange(rect->toldSize, now) == now) continue;
            for (const auto& component : rect->Owner().GetComponents<Component>())
                if (component) Scene::TellRectChanged(*component);
            // A handler may have destroyed the rectangle, hence the second check.
            if (rect) Layout::MarkResized(rect->Owner());
        }
    }
}

// This may change the object: without a rectangle it adds one.
RectTransform& RectOf(SceneObject& object) {
    if (auto* rect = dynamic_cast<RectTransform*>(&object.GetTransform())) return *rect;
    return *object.AddComponent<RectTransform>();
}
RectTransform& RectOf(const Component& component) { return RectOf(component.Owner()); }

}
