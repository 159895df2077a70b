#include "game/play/view/TransformGestureTarget.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Engine::Vector2;

DESCRIBED(PuzzleAutoMovementSettings)
DESCRIBED(TransformGestureTarget)

static constexpr float WheelZoom = 0.125f, WheelWay = 250; // of a notch
// The speed of the fingers is that of about their last so many seconds.
static constexpr float SpeedMemory = 0.03f;

static Vector2 WorldAt(Vector2 screenPosition) {
    return GuiScreenManager::Instance()->WorldCamera()->ScreenToWorld({screenPosition, 0});
}

void TransformGestureTarget::Initialize(
    Engine::Ref<TransformGestureSender> newSender, Engine::Bounds bounds, const Engine::RectTransform& movementArea) {
    int locked = locks; // since the level was set up
    Deinitialize();
    locks = locked;
    sender = newSender;
    gestures.To(sender->OnBegan, Bind(this, &TransformGestureTarget::HearBegan));
    gestures.To(sender->OnChanged, Bind(this, &TransformGestureTarget::HearChanged));
    gestures.To(sender->OnEnded, Bind(this, &TransformGestureTarget::HearEnded));
    gestures.To(sender->OnWheelTurned, Bind(this, &TransformGestureTarget::HearWheel));
    taps.To(sender->OnTapped, Bind(this, &TransformGestureTarget::HearTap));
    meshBounds = bounds;
    Vector2 size = movementArea.Size(), low = movementArea.AnchoredPosition() - size / 2.0f;
    puzzleMovementBounds = {low.x, low.y, size.x, size.y};
}

void TransformGestureTarget::Deinitialize() {
    gestures.End();
    taps.End();
    StopRoutine(fling);
    movement.Kill();
    Pivot.reset();
    IsAllowedChangePosition = true;
    locks = 0;
    sender = {};
}

void TransformGestureTarget::SetLocked(BoardLock reason, bool isLocked) {
    int bit = static_cast<int>(reason);
    locks = isLocked ? locks | bit : locks & ~bit;
}

void TransformGestureTarget::HearBegan() {
    if (IsAllowChangeTransform()) movement.Kill();
    StopRoutine(fling);
    speed = {0, 0};
    OnTouchBegan();
}

void TransformGestureTarget::HearChanged(const TransformGestureSender::Gesture& gesture) {
    if (!IsAllowChangeTransform()) return;
    Vector2 before = GetTransform().LocalPosition(), position = before;
    if (gesture.isPinch) {
        if (!Pivot) Pivot = WorldAt(gesture.middle);
        float scale = std::clamp(Scale() * gesture.scaleDelta, 1.0f, MaxScale);
        position = PositionAround(*Pivot, scale);
        GetTransform().SetLocalScale(scale);
    } else if (IsAllowedChangePosition) {
        Pivot.reset();
        position += gesture.movement * (Scale() / GetTransform().Scale().x);
    }
    GetTransform().SetLocalPosition({position, 0});
    float seconds = Engine::Time::Delta();
    if (seconds > 0) speed = Engine::Lerp(speed, (position - before) / seconds, 1 - std::exp(-seconds / SpeedMemory));
}

void TransformGestureTarget::HearEnded() {
    Pivot.reset();
    // A finger that may not move the board must not send it back to its place either.
    if (IsAllowedChangePosition && !IsMovingByItself()) fling = StartRoutine(Fling());
}

Vector2 TransformGestureTarget::Clamp(Vector2 position, float scale) const {
    if (scale > 1) return glm::clamp(position, Vector2(meshBounds.min) * scale, Vector2(meshBounds.max) * scale);
    Vector2 low(puzzleMovementBounds.x, puzzleMovementBounds.y);
    return glm::clamp(position, low, low + puzzleMovementBounds.Size());
}

Vector2 TransformGestureTarget::PositionAround(Vector2 place, float scale) const {
    const auto& board = GetTransform();
    return Vector2(board.LocalPosition()) + Vector2(board.ToLocal({place, 0})) * (Scale() - scale);
}

// A board that was locked meanwhile stops, and comes back into view too.
Engine::Routine TransformGestureTarget::Fling() {
    speed *= speedIncreaseCoeff / UsualFrameRate;
    while (IsAllowChangeTransform() && glm::length(speed) > minMovementSpeedToSnap * speedIncreaseCoeff) {
        Vector2 position = GetTransform().LocalPosition();
        float outside = glm::length(position - GetClampedPosition()),
              rate = decelerationRate * decelerationRateBySnapPosition.Evaluate(outside / maxSnapPositionOffset);
        Vector2 slowed = speed * std::pow(rate, Engine::Time::Delta() * UsualFrameRate);
        position += (speed - slowed) * (rate / (1 - rate) / UsualFrameRate);
        speed = slowed;
        GetTransform().SetLocalPosition({position, 0});
        co_await Engine::NextFrame();
    }
    if (Vector2 clamped = GetClampedPosition(); glm::length(Vector2(GetTransform().LocalPosition()) - clamped) >= 1)
        MoveTo(clamped, Scale(), scaledSnapDuration, scaledSnapCurve);
}

void TransformGestureTarget::MoveTo(
    Vector2 position, float scale, float seconds, const Engine::Curve& curve, Engine::Action onComplete) {
    StopRoutine(fling);
    movement.Kill();
    Engine::Tween::KillTarget(&GetTransform()); // the arrow to a place out of sight may still move it
    finalPosition = position;
    finalScale = scale;
    auto& transform = GetTransform();
    float startScale = Scale();
    Vector2 start = transform.LocalPosition();
    auto move = [=, &transform](float t) {
        transform.SetLocalScale(Engine::LerpUnclamped(startScale, scale, t));
        transform.SetLocalPosition({start + (position - start) * t, 0});
    };
    movement = Engine::Tween::Progress(move, seconds).SetEase(curve).SetTarget(this).OnComplete(std::move(onComplete));
}

void TransformGestureTarget::UnZoomToPosition(Vector2 position, Engine::Action onComplete) {
    MoveTo(Clamp(position, 1), 1, autoMovementSettings->animationTime, autoMovementSettings->scaleCurve,
        std::move(onComplete));
}

void TransformGestureTarget::ZoomToPosition(float scale, Vector2 place) {
    MoveTo(Clamp(PositionAround(place, scale), scale), scale, autoMovementSettings->animationTime,
        autoMovementSettings->scaleCurve);
}

void TransformGestureTarget::MoveBy(Vector2 way) {
    Vector2 position = Vector2(GetTransform().LocalPosition()) + way * (Scale() / GetTransform().Scale().x);
    MoveTo(Clamp(position, Scale()), Scale(), autoMovementSettings->animationTime, autoMovementSettings->scaleCurve);
}

void TransformGestureTarget::HearTap(Vector2 position) {
    if (!IsAllowChangeTransform()) return;
    float zoomed = MaxScale * 0.6f;
    Vector2 place = WorldAt(position), local = GetTransform().ToLocal({place, 0});
    if (zoomed - Scale() < 0.5f) {
        if (!IsTouched()) UnZoomToPosition(); // else the zoomed board was moved a little
    } else if (Pivot || glm::clamp(local, Vector2(meshBounds.min), Vector2(meshBounds.max)) == local) {
        ZoomToPosition(zoomed, Pivot.value_or(place));
    }
}

// A notch adds to what is still to come of those before it.
void TransformGestureTarget::HearWheel(Engine::PointerEvent& event) {
    if (!IsAllowChangeTransform()) return;
    float scale = IsMovingByItself() ? finalScale : Scale();
    Vector2 position = IsMovingByItself() ? finalPosition : Vector2(GetTransform().LocalPosition());
    if (event.IsWheelSideways()) {
        if (IsAllowedChangePosition) position.x -= event.wheel.x * WheelWay;
    } else {
        scale = std::clamp(scale * (1 + event.wheel.y * WheelZoom), 1.0f, MaxScale);
        position = PositionAround(WorldAt(event.position), scale);
    }
    MoveTo(Clamp(position, scale), scale, scaledSnapDuration, scaledSnapCurve);
}

}
