#include "game/play/view/TransformGestureTarget.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/play/view/Background.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(PuzzleAutoMovementSettings)
DESCRIBED(TransformGestureTarget)

// How much a notch of the wheel zooms.
static constexpr float WheelCoeff = 0.5f;

void TransformGestureTarget::Initialize(
    Engine::Ref<TransformGestureSender> newSender, Engine::Bounds bounds, const Engine::RectTransform& movementArea) {
    Deinitialize();
    sender = newSender;
    sender->IsTapEnabled = sender->IsTransformEnabled = true;
    sender->OnBegan += Bind(this, &TransformGestureTarget::HearBegan);
    sender->OnChanged += Bind(this, &TransformGestureTarget::HearChanged);
    sender->OnEnded += Bind(this, &TransformGestureTarget::HearEnded);
    sender->OnTapped += Bind(this, &TransformGestureTarget::HearTap);
    sender->OnWheelTurned += Bind(this, &TransformGestureTarget::HearWheel);
    meshBounds = bounds;
    Vector2 size = movementArea.Size();
    puzzleMovementBounds = {
        movementArea.AnchoredPosition().x - size.x / 2, movementArea.AnchoredPosition().y - size.y / 2, size.x, size.y};
    IsPivotPlaced = isScaled = false;
    ResetInitialLocalPosition();
}

void TransformGestureTarget::RemoveTap() {
    if (sender) sender->OnTapped -= Bind(this, &TransformGestureTarget::HearTap);
}

void TransformGestureTarget::Deinitialize() {
    if (!sender) return;
    sender->OnBegan -= Bind(this, &TransformGestureTarget::HearBegan);
    sender->OnChanged -= Bind(this, &TransformGestureTarget::HearChanged);
    sender->OnEnded -= Bind(this, &TransformGestureTarget::HearEnded);
    sender->OnWheelTurned -= Bind(this, &TransformGestureTarget::HearWheel);
    RemoveTap();
    StopRoutine(fling);
    sender = {};
}

void TransformGestureTarget::SetLocked(BoardLock reason, bool isLocked) {
    int bit = static_cast<int>(reason);
    locks = isLocked ? locks | bit : locks & ~bit;
}

Engine::Transform& TransformGestureTarget::PivotTransform() {
    if (!pivotObject) pivotObject = Engine::SceneObject::Create("scaleTransform");
    return pivotObject->GetTransform();
}

void TransformGestureTarget::DestroyPivotObject() {
    if (pivotObject) Engine::Destroy(pivotObject);
}

void TransformGestureTarget::PlacePivot(Vector2 screenPosition) {
    Vector2 place = GuiScreenManager::Instance()->WorldCamera()->ScreenToWorld({screenPosition, 0});
    PivotTransform().SetPosition({place, 0});
}

void TransformGestureTarget::StopTween() {
    tween.Kill();
    scaleSequence.Kill();
}

void TransformGestureTarget::HearBegan() {
    if (IsAllowChangeTransform()) StopTween();
    StopRoutine(fling);
    OnTouchBegan();
}

void TransformGestureTarget::HearChanged(const TransformGestureSender::Gesture& gesture) {
    if (!IsAllowChangeTransform()) return;
    Vector3 position = GetTransform().LocalPosition();
    lastPosition = position;
    float newScale = std::clamp(CurrentScale() * gesture.scaleDelta, 1.0f, std::max(MaxScale, 1.0f));
    if (gesture.touches.size() == 2) {
        if (!std::exchange(IsPivotPlaced, true)) PlacePivot((gesture.touches[0] + gesture.touches[1]) / 2.0f);
        Scale(newScale);
    } else if (gesture.touches.size() == 1 && IsAllowedChangePosition) {
        GetTransform().SetLocalPosition({Vector2(position) + gesture.movement, 0});
    }
    isScaled = newScale > 1;
}

// A board that was locked under the fingers comes back into view too.
void TransformGestureTarget::HearEnded() {
    if (!IsAllowChangeTransform()) {
        IsPivotPlaced = false;
        if (!IsMovingByItself()) SnapBack();
        return;
    }
    StopRoutine(fling);
    fling = StartRoutine(Fling(Vector2(GetTransform().LocalPosition()) - lastPosition));
    IsPivotPlaced = false;
    OnTouchEnded();
}

// The pivot stays where the player sees it.
void TransformGestureTarget::Scale(float value) {
    if (auto background = Background::Instance()) background->SetShadowScaleFactor(value);
    OnScaleChanged(value, value - CurrentScale());
    Vector3 pivot = PivotTransform().Position(), local = GetTransform().ToLocal(pivot);
    GetTransform().SetLocalScale(value);
    GetTransform().SetPosition(GetTransform().Position() + pivot - GetTransform().ToWorld(local));
    Vector3 position = GetTransform().LocalPosition();
    GetTransform().SetLocalPosition({position.x, position.y, 0});
}

Vector2 TransformGestureTarget::GetClampedPosition(bool isBoardScaled, std::optional<Vector3> target) const {
    float scale = CurrentScale();
    Vector2 position = target ? Vector2(*target) : Vector2(GetTransform().LocalPosition()) / scale;
    if (isBoardScaled) return glm::clamp(position, Vector2(meshBounds.min), Vector2(meshBounds.max)) * scale;
    Vector2 low(puzzleMovementBounds.x, puzzleMovementBounds.y);
    return glm::clamp(position, low, low + puzzleMovementBounds.Size());
}

Engine::Routine TransformGestureTarget::Fling(Vector2 direction) {
    Vector2 speed = direction * speedIncreaseCoeff;
    while (glm::length(speed) > minMovementSpeedToSnap * speedIncreaseCoeff) {
        Vector3 position = GetTransform().LocalPosition();
        float outside = glm::length(Vector2(position) - GetClampedPosition(isScaled));
        speed *= decelerationRate * decelerationRateBySnapPosition.Evaluate(outside / maxSnapPositionOffset);
        GetTransform().SetLocalPosition(position + Vector3(speed * Engine::Time::Delta(), 0));
        co_await Engine::NextFrame();
    }
    SnapBack();
}

void TransformGestureTarget::SnapBack() {
    Vector2 clamped = GetClampedPosition(isScaled);
    if (glm::length(Vector2(GetTransform().LocalPosition()) - clamped) < 1) return;
    auto& transform = GetTransform();
    tween = Engine::Tween::Move(&transform, Vector3(clamped, 0), scaledSnapDuration).SetEase(scaledSnapCurve);
}

Engine::Tween TransformGestureTarget::MoveTo(Vector3 position, float scale, Engine::Action onComplete) {
    auto& transform = GetTransform();
    float seconds = autoMovementSettings ? autoMovementSettings->animationTime : 0.3f, startScale = CurrentScale();
    Vector3 start = transform.LocalPosition();
    if (auto background = Background::Instance()) background->SetShadowScaleFactor(startScale, scale, seconds);
    auto move = Engine::Tween::Progress(
        [=, &transform](float t) {
            transform.SetLocalScale(Engine::LerpUnclamped(startScale, scale, t));
            transform.SetLocalPosition(start + (position - start) * t);
        },
        seconds);
    if (autoMovementSettings) move.SetEase(autoMovementSettings->scaleCurve);
    return move.SetTarget(this).OnComplete([=, this] {
        OnScaleChanged(CurrentScale(), CurrentScale() - startScale);
        if (onComplete) onComplete();
    });
}

void TransformGestureTarget::UnZoomToPosition(std::optional<Vector3> target, Engine::Action onComplete) {
    StopTween();
    StopRoutine(fling);
    scaleSequence = MoveTo({GetClampedPosition(false, target.value_or(Vector3(0))), 0}, 1, std::move(onComplete));
}

void TransformGestureTarget::ZoomToPosition(float targetScale, Vector3 position, Engine::Action onComplete) {
    StopTween();
    StopRoutine(fling);
    // The place stays where the player sees it, unless the picture would leave the view.
    Vector2 offset = GetTransform().Position() - position;
    Vector2 target = Vector2(GetTransform().LocalPosition()) + offset * (targetScale / CurrentScale() - 1);
    target = glm::clamp(target, Vector2(meshBounds.min) * targetScale, Vector2(meshBounds.max) * targetScale);
    scaleSequence = MoveTo({target, 0}, targetScale, std::move(onComplete));
    isScaled = true;
}

void TransformGestureTarget::HearTap(Vector2 position) {
    if (!IsAllowChangeTransform()) return;
    float zoomed = MaxScale * 0.6f;
    if (zoomed - CurrentScale() >= 0.5f)
        ZoomToPosition(zoomed, GuiScreenManager::Instance()->WorldCamera()->ScreenToWorld({position, 0}));
    else
        UnZoomToPosition();
}

void TransformGestureTarget::HearWheel(float turned, Vector2 position) {
    if (!IsAllowChangeTransform()) return;
    StopTween();
    StopRoutine(fling);
    PlacePivot(position);
    Scale(std::clamp(CurrentScale() * (1 + turned * WheelCoeff / 4), 1.0f, std::max(MaxScale, 1.0f)));
    isScaled = CurrentScale() > 1;
    SnapBack();
    OnTouchEnded(); // a wheel has no fingers to lift
}

}
