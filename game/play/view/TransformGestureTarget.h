#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/RectTransform.h"
#include "game/board/Puzzle.h"
#include "game/play/view/TransformGestureSender.h"

namespace Game {

// How the board moves when the game moves it.
class PuzzleAutoMovementSettings : public Engine::Asset {
public:
    float animationTime = 0.3f;
    Engine::Curve scaleCurve;

private:
    DESCRIBE(PuzzleAutoMovementSettings, Engine::Asset, animationTime, scaleCurve)
};

// Why the board stays whatever the fingers do. Whoever locks it unlocks it again; it moves when nobody has locked it.
enum class BoardLock { HeldPiece = 1, Celebration = 2, Tutorial = 4 };

// Lets the player zoom and move the board: two fingers pinch, one finger pans and flings, a tap zooms in and out.
class TransformGestureTarget : public BoardLimits {
public:
    static inline Engine::EventOf<TransformGestureTarget> OnTouchEnded;
    Engine::EventOf<TransformGestureTarget, float /*scale*/, float /*delta*/> OnScaleChanged;
    Engine::EventOf<TransformGestureTarget> OnTouchBegan;

    float MaxScale = 4;
    bool IsAllowedChangePosition = true;
    bool IsPivotPlaced = false; // the next pinch zooms around the pivot as it lies

    // Takes the picture's bounds, and the area in which the board may lie while it isn't zoomed.
    void Initialize(
        Engine::Ref<TransformGestureSender> sender, Engine::Bounds bounds, const Engine::RectTransform& movementArea);
    void Deinitialize();
    bool IsAllowChangeTransform() const { return locks == 0; }
    void SetLocked(BoardLock reason, bool isLocked);
    // True while the board is on its way to a place where the game wants it.
    bool IsMovingByItself() const { return scaleSequence.IsAlive(); }
    void RemoveTap();
    Engine::Ref<TransformGestureSender> Sender() const { return sender; }
    // The point around which the board is zoomed; made when it is first asked for.
    Engine::Transform& PivotTransform();
    void DestroyPivotObject();
    // What the fingers have done until now doesn't count for the next fling.
    void ResetInitialLocalPosition() { lastPosition = GetTransform().LocalPosition(); }

    void UnZoomToPosition(std::optional<Engine::Vector3> target = {}, Engine::Action onComplete = {});
    // Zooms so that the given place of the world stays where it is on the screen.
    void ZoomToPosition(float targetScale, Engine::Vector3 position, Engine::Action onComplete = {});
    // Zooms around the pivot at once.
    void Scale(float value);
    void StopTween();
    Engine::Vector2 GetClampedPosition(bool isScaled, std::optional<Engine::Vector3> target = {}) const override;

protected:
    void OnDestroy() override { Deinitialize(); }

private:
    void HearBegan();
    void HearChanged(const TransformGestureSender::Gesture& gesture);
    void HearEnded();
    void HearTap(Engine::Vector2 position);
    void HearWheel(float turned, Engine::Vector2 position);
    void PlacePivot(Engine::Vector2 screenPosition);
    float CurrentScale() const { return GetTransform().LocalScale().x; }
    Engine::Tween MoveTo(Engine::Vector3 position, float scale, Engine::Action onComplete);
    Engine::Routine Fling(Engine::Vector2 direction);
    void SnapBack();

    float scaledSnapDuration = 0.3f;
    Engine::Curve scaledSnapCurve;
    float decelerationRate = 0.86f, maxSnapPositionOffset = 100, minMovementSpeedToSnap = 0.8f,
          speedIncreaseCoeff = 100;
    Engine::Curve decelerationRateBySnapPosition =
        Engine::Curve::Line(0, 1, 1, 0.1f); // by how far the board lies outside
    Engine::Ref<PuzzleAutoMovementSettings> autoMovementSettings;

    Engine::Ref<TransformGestureSender> sender;
    Engine::Ref<Engine::SceneObject> pivotObject;
    Engine::Vector2 lastPosition{0};
    Engine::Bounds meshBounds;
    Engine::Rect puzzleMovementBounds;
    bool isScaled = false;
    int locks = 0; // the reasons for which it is locked, added up
    Engine::Tween tween, scaleSequence;
    Engine::RoutineHandle fling;

    DESCRIBE(TransformGestureTarget, BoardLimits, scaledSnapDuration, scaledSnapCurve, decelerationRate,
        maxSnapPositionOffset, minMovementSpeedToSnap, speedIncreaseCoeff, decelerationRateBySnapPosition,
        autoMovementSettings, locks)
};

}
