#include "ui/scroll/CustomScrollRect.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"

namespace Game {

DESCRIBED(CustomScrollRect)

namespace {

constexpr float LongestPull = 300;  // how far the content can be pulled past an edge
constexpr float ReturnSpeed = 2000; // how fast it comes back, in units a second

}

void CustomScrollRect::OnAwake() { scrollSettings = ScrollSettings::Get(); }

void CustomScrollRect::OnDisable() {
    ScrollRect::OnDisable();
    LeaveDrag();
}

void CustomScrollRect::StopMovement() {
    ScrollRect::StopMovement();
    isElastic = false;
}

void CustomScrollRect::UpdateScroll(Vector2 targetDelta) {
    if (!content) return;
    content->SetAnchoredPosition(targetDelta);
    if (glm::distance(targetDelta, std::exchange(lastFrameDelta, targetDelta)) > 0.01f) TellMoved();
}

void CustomScrollRect::UpdateScrollPositions(Vector2 delta) {
    UpdateScroll(CurrentDelta() + delta * dragCoeff * Vector2(MovesHorizontally(), MovesVertically()));
}

void CustomScrollRect::SetNormalizedPosition(float value, int axis) {
    ScrollRect::SetNormalizedPosition(value, axis);
    if (content) UpdateScroll(content->AnchoredPosition());
}

void CustomScrollRect::OnPotentialDrag(PointerEvent& event) {
    Catch(event);
    lastPosition = CurrentDelta();
}

void CustomScrollRect::OnBeginDrag(PointerEvent& event) {
    float x = std::abs(event.delta.x), y = std::abs(event.delta.y);
    isDragging = true;
    isAcross = MovesVertically() != MovesHorizontally() && (MovesVertically() ? x > y : y > x);
    isElastic = isScrolledByWheel = false;
    lastDrag.reset();
    sincePress = Engine::Time::UnscaledNow() - event.pressTime;
}

void CustomScrollRect::OnDrag(PointerEvent& event) {
    if (!isDragging || isAcross || std::exchange(lastDrag, event.position) == event.position) return;
    // Bit by bit, so that an edge resists a quick finger too.
    Vector2 way = event.delta * scrollSpeed;
    int bits = 1 + static_cast<int>(glm::length(way) / 50);
    for (int i = 0; i < bits; i++) {
        UpdateScrollPositions(way / static_cast<float>(bits));
        CheckScrollPosition(0);
    }
}

void CustomScrollRect::LeaveDrag() {
    isDragging = false;
    dragCoeff = 1;
}

void CustomScrollRect::OnEndDrag(PointerEvent& event) {
    additionalOffset = event.canClick ? Vector2(0) : velocity * scrollSettings->InertiaPower();
    isElastic = true;
    lastFrameOffset = {0, 0};
    currentDuration = 0;
    LeaveDrag();
}

void CustomScrollRect::OnWheel(PointerEvent& event) {
    if (isDragging) return;
    if (!IsMovedByWheel(event)) return ScrollRect::OnWheel(event);
    additionalOffset = WheelWay(event, isScrolledByWheel ? additionalOffset : Vector2(0));
    isScrolledByWheel = true;
    isElastic = false;
}

// A trackpad turns the wheel a little in every frame, so each frame does its part of what is left.
void CustomScrollRect::FollowWheel(float step) {
    Vector2 way = additionalOffset * (1 - std::exp(-WheelHaste * step));
    additionalOffset -= way;
    UpdateScrollPositions(way);
    isScrolledByWheel = glm::length(additionalOffset) > 0.1f;
}

void CustomScrollRect::Glide(float step) {
    float part = scrollSettings->InertiaDuration() > 0 ? currentDuration / scrollSettings->InertiaDuration() : 1;
    Vector2 offset = scrollSettings->InertiaCurve().Evaluate(std::min(part, 1.0f)) * additionalOffset;
    UpdateScrollPositions(offset - lastFrameOffset);
    lastFrameOffset = offset;
    if (part >= 1) isElastic = false;
    currentDuration += step;
}

void CustomScrollRect::Update() {
    float step = Engine::Time::Delta();
    if (step <= 0) return;
    if (isElastic) Glide(step);
    if (isScrolledByWheel) FollowWheel(step);
    velocity = (CurrentDelta() - lastPosition) / StepTime(step);
    lastPosition = CurrentDelta();
    CheckScrollPosition(step);
}

void CustomScrollRect::CheckScrollPosition(float step) {
    if (!content || !MovesVertically()) return;
    float y = CurrentDelta().y, limit = std::max(content->Size().y - ViewRect().height, 0.0f);
    float pull = y < 0 ? y : y > limit ? y - limit : 0; // how far the content is past an edge: below 0 past the top
    if (std::abs(pull) < 0.01f) return;
    if (isDragging) {
        dragCoeff = 1 - Engine::Clamp01(std::abs(pull) / LongestPull);
        return;
    }
    float slowness = pull < 0 ? std::abs(minScrollPosition - LongestPull) : LongestPull;
    float way = std::min(ReturnSpeed * Engine::Clamp01(std::abs(pull) / slowness) * step, std::abs(pull));
    isElastic = false;
    UpdateScrollPositions({0, pull < 0 ? way : -way});
}

}
