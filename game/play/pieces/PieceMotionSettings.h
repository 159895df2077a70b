#pragma once

#include <algorithm>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

// How taking, placing and flying pieces feels. A settings asset sets the values; what stands here is what a new one
// holds.
namespace Game {

// How near a piece must come to snap into its place, for each zoom of the board. A large one may lie farther off, since
// it covers most of its place all the same.
class PolygonCheckInsertionSettings : public Engine::Asset {
public:
    // In units of the world, as is the piece's size without zoom: the side of a square of its area.
    float GetTargetInsertDistanceValue(float scale, float pieceSize = 0) const {
        return distanceFromPuzzleZoomCurve.Evaluate(scale / maxPuzzleScaleValueForDistance) *
            std::max(baseDistanceToInsertPolygon, pieceSize * shareOfPieceSize);
    }

private:
    Engine::Curve distanceFromPuzzleZoomCurve;
    float baseDistanceToInsertPolygon = 0, maxPuzzleScaleValueForDistance = 10, shareOfPieceSize = 0;
    DESCRIBE(PolygonCheckInsertionSettings, Engine::Asset, distanceFromPuzzleZoomCurve, baseDistanceToInsertPolygon,
        maxPuzzleScaleValueForDistance, shareOfPieceSize)
};

// How often a placed piece shines, and the wave over a finished layer.
class PolygonPlaceEffectSettings : public Engine::Asset {
public:
    // After how many placed pieces the next glare comes: another random number, at least 1, at every call.
    int GlarePeriod() const;
    float WaveSpeed() const { return waveSpeed; }
    float WaveDelay() const { return waveDelay; }

private:
    int glareMinCorner = 0, glareMaxCorner = 0;
    float waveSpeed = 1, waveDelay = 0; // seconds
    DESCRIBE(PolygonPlaceEffectSettings, Engine::Asset, glareMinCorner, glareMaxCorner, waveSpeed, waveDelay)
};

// The flight of a released piece back to the tray.
class ReleasePolygonSettings : public Engine::Asset {
public:
    float FlightTime() const { return flightTime; }
    const Engine::Curve& MovementCurve() const { return movementCurve; }
    // How the piece swings sideways when it comes from the right or from the left.
    const Engine::Curve& MovementFromRightXCurve() const { return movementFromRightXCurve; }
    const Engine::Curve& MovementFromLeftXCurve() const { return movementFromLeftXCurve; }
    float MaxXFlightOffset() const { return maxXFlightOffset; }
    const Engine::Curve& ScaleCurve() const { return scaleCurve; }

private:
    float flightTime = 0.1f;
    Engine::Curve movementCurve, movementFromRightXCurve, movementFromLeftXCurve;
    float maxXFlightOffset = 0;
    Engine::Curve scaleCurve;
    DESCRIBE(ReleasePolygonSettings, Engine::Asset, flightTime, movementCurve, movementFromRightXCurve,
        movementFromLeftXCurve, maxXFlightOffset, scaleCurve)
};

}
