#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

// More ways in which pieces can come, go and wait. The game's own input needs none of them; settings assets may hold
// them for another one. Times are seconds.
namespace Game {

struct PolygonBlinkInfo {
    float puzzleBlickChance = 0, puzzleBlickChanceBase = 0;
    DESCRIBE(PolygonBlinkInfo, (), puzzleBlickChance, puzzleBlickChanceBase)
};

// How the board trembles.
class PuzzleShakeSettings : public Engine::Asset {
public:
    float shakeDuration = 0;
    Engine::Curve curveForScale;
    float scaleValue = 0, scaleDuration = 0;
    DESCRIBE(PuzzleShakeSettings, Engine::Asset, shakeDuration, curveForScale, scaleValue, scaleDuration)
};

// How much larger than it looks a piece's place is, for each zoom of the board.
class TriangleExpandSettings : public Engine::Asset {
public:
    float GetTargetTriangleExpandValue(float scale) const {
        return expandFromPuzzleZoomCurve.Evaluate(scale / maxPuzzleScaleValueForExpand) * baseTriangleExpandValue;
    }

private:
    Engine::Curve expandFromPuzzleZoomCurve;
    float baseTriangleExpandValue = 0, maxPuzzleScaleValueForExpand = 10;
    DESCRIBE(TriangleExpandSettings, Engine::Asset, expandFromPuzzleZoomCurve, baseTriangleExpandValue,
        maxPuzzleScaleValueForExpand)
};

// After how many placed pieces a wave comes.
class WavePeriodSettings : public Engine::Asset {
public:
    // Another random number, at least 1, at every call.
    int WavePeriod() const;

private:
    int waveMinCorner = 0, waveMaxCorner = 0;
    DESCRIBE(WavePeriodSettings, Engine::Asset, waveMinCorner, waveMaxCorner)
};

class PolygonsFadeSettings : public Engine::Asset {
public:
    Engine::Curve curveForFade;
    float fadeDurationManualInsertion = 0.5f, fadeDurationAutoInsertion = 0.5f;
    DESCRIBE(PolygonsFadeSettings, Engine::Asset, curveForFade, fadeDurationManualInsertion, fadeDurationAutoInsertion)
};

class PolygonsFailedSettings : public Engine::Asset {
public:
    Engine::Curve polygonCurve;
    float polygonDuration = 0, angle = 0, flyDuration = 0;
    DESCRIBE(PolygonsFailedSettings, Engine::Asset, polygonCurve, polygonDuration, angle, flyDuration)
};

class PolygonsReceiveSettings : public Engine::Asset {
public:
    Engine::Curve bounceCurve;
    float bounceDuration = 0, maxHeightForBounce = 0, fallDuration = 0, fadeDuration = 0, appearanceHeight = 0,
          moveDuration = 0, firstMoveDuration = 0;
    DESCRIBE(PolygonsReceiveSettings, Engine::Asset, bounceCurve, bounceDuration, maxHeightForBounce, fallDuration,
        fadeDuration, appearanceHeight, moveDuration, firstMoveDuration)
};

class PolygonsTakeSettings : public Engine::Asset {
public:
    Engine::Curve takePolygonScaleCurve, startBounceScaleCurve;
    float startBounceScaleDuration = 0;
    Engine::Curve takePolygonDistanceCurve;
    float takePolygonDistance = 0, takePolygonDuration = 0;
    DESCRIBE(PolygonsTakeSettings, Engine::Asset, takePolygonScaleCurve, startBounceScaleCurve,
        startBounceScaleDuration, takePolygonDistanceCurve, takePolygonDistance, takePolygonDuration)
};

class HintPuzzleScaleSettings : public Engine::Asset {
public:
    Engine::Curve scaleCurve;
    int framesCount = 0;
    DESCRIBE(HintPuzzleScaleSettings, Engine::Asset, scaleCurve, framesCount)
};

class IdleSettings : public Engine::Asset {
public:
    Engine::Curve curveForShake;
    float shakeDuration = 0, shakeAngle = 0, timeForPolygons = 0, timeForHint = 0;
    DESCRIBE(IdleSettings, Engine::Asset, curveForShake, shakeDuration, shakeAngle, timeForPolygons, timeForHint)
};

class PolygonsPlacedSettings : public Engine::Asset {
public:
    enum class InsertType { V2 = 0, V3 = 2 };

    InsertType Type() const { return InsertType::V2; }
    // How near a piece must come to its place; the player's store holds the value.
    Engine::Vector2 InsertPolygonRadius() const;

    Engine::Curve puzzleBounceCurve, toStartPositionCurve, toTargetPositionCurve, changePositionCurve, curveForScale;
    float puzzleBounceDuration = 0, toStartPositionDuration = 0, toTargetPositionDuration = 0;
    Engine::Vector3 toStartPositionOffset{0};
    float autoplaceFlyDuration = 0, autoplaceInsertionDuration = 0, autoplaceDurationMultiplier = 0.8f;
    float changePositionDuration = 0, changePositionDistance = 0, scaleValue = 0, scaleDuration = 0;

private:
    Engine::Vector2 insertPolygonRadius{0};
    int insertPolygonRadiusRemoteId = 0;
    InsertType insertType = InsertType::V2;
    DESCRIBE(PolygonsPlacedSettings, Engine::Asset, insertPolygonRadius, insertPolygonRadiusRemoteId, insertType,
        puzzleBounceCurve, puzzleBounceDuration, toStartPositionCurve, toStartPositionDuration, toStartPositionOffset,
        toTargetPositionCurve, toTargetPositionDuration, autoplaceFlyDuration, autoplaceInsertionDuration,
        autoplaceDurationMultiplier, changePositionCurve, changePositionDuration, changePositionDistance, scaleValue,
        scaleDuration, curveForScale)
};
DESCRIBE_ENUM(PolygonsPlacedSettings::InsertType, V2, V3)

}
