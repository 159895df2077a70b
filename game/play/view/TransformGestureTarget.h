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
    DESCRIBE(PuzzleAutoMovementSettings, Engine::Asset, animationTime, scaleCurve)
};

// Why the board stays whatever the fingers do. Whoever locks it unlocks it again; it moves when nobody has locked it.
enum class BoardLock { HeldPiece = 1, Celebration = 2, Tutorial = 4 };

// Lets the player zoom and move the board: two fingers pinch, one finger pans and flings, a tap zooms in and out.
class TransformGestureTarget : public BoardLimits {
public:
    Engine::EventOf<TransformGestureTarget> OnTouchBegan;

    float MaxScale = 4;
    bool IsAllowedChangePosition = true; // by one finger that moves
    // The place of the world around which the next pinch or tap zooms, instead of where the fingers are.
    std::optional<Engine::Vector2> Pivot;

    // Takes the picture's bounds, and the area in which the board may lie while it isn't zoomed.
    void Initialize(
        Engine::Ref<TransformGestureSender> sender, Engine::Bounds bounds, const Engine::RectTransform& movementArea);
    void Deinitialize();
    bool IsAllowChangeTransform() const { return locks == 0; }
    void SetLocked(BoardLock reason, bool isLocked);
    // True while the board is on its way to a place where the game wants it.
    bool IsMovingByItself() const { return movement.IsAlive(); }
    bool IsTouched() const { return sender && sender->IsGestureRunning(); }
    float Scale() const { return GetTransform().LocalScale().x; }
    // From now on taps are for somebody else.
    void RemoveTap() { taps.End(); }

    void UnZoomToPosition(Engine::Vector2 position = {0, 0}, Engine::Action onComplete = {});
    // Zooms so that the given place of the world stays where it is on the screen, unless the picture would leave the
    // view.
    void ZoomToPosition(float scale, Engine::Vector2 place);
    void MoveBy(Engine::Vector2 way); // in the world, as far as it may
    Engine::Vector2 GetClampedPosition() const override { return Clamp(GetTransform().LocalPosition(), Scale()); }

protected:
    void OnDestroy() override { Deinitialize(); }

private:
    void HearBegan();
    void HearChanged(const TransformGestureSender::Gesture& gesture);
    void HearEnded();
    void HearTap(Engine::Vector2 position);
    void HearWheel(Engine::PointerEvent& event);
    Engine::Vector2 Clamp(Engine::Vector2 position, float scale) const;
    // Where the board lies when it has another scale and a place of the world stays where it is on the screen.
    Engine::Vector2 PositionAround(Engine::Vector2 place, float scale) const;
    void MoveTo(Engine::Vector2 position, float scale, float seconds, const Engine::Curve& curve,
        Engine::Action onComplete = {});
    Engine::Routine Fling();

    // How it moves when it answers a hand: quickly at first.
    float scaledSnapDuration = 0.3f;
    Engine::Curve scaledSnapCurve{{{0, 0, 0, 2}, {1, 1}}};
    float decelerationRate = 0.86f, maxSnapPositionOffset = 100, minMovementSpeedToSnap = 0.8f,
          speedIncreaseCoeff = 100;
    Engine::Curve decelerationRateBySnapPosition =
        Engine::Curve::Line(0, 1, 1, 0.1f); // by how far the board lies outside
    Engine::Ref<PuzzleAutoMovementSettings> autoMovementSettings;

    Engine::Ref<TransformGestureSender> sender;
    Engine::Listening gestures, taps;
    Engine::Vector2 speed{0}; // that the fingers have given it, in units a second
    Engine::Bounds meshBounds;
    Engine::Rect puzzleMovementBounds;
    int locks = 0; // the reasons for which it is locked, added up
    Engine::Tween movement;
    Engine::Vector2 finalPosition{0}; // where the movement leads
    float finalScale = 1;
    Engine::RoutineHandle fling;

    DESCRIBE(TransformGestureTarget, BoardLimits, scaledSnapDuration, scaledSnapCurve, decelerationRate,
        maxSnapPositionOffset, minMovementSpeedToSnap, speedIncreaseCoeff, decelerationRateBySnapPosition,
        autoMovementSettings)
};

}
