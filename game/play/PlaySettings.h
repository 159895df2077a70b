#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

// How the play screen looks and moves. Times are seconds.
namespace Game {

// How the buttons, the tray and the strip come in when the screen opens.
class GameplayElementsShowSettings : public Engine::Asset {
public:
    float buttonsStartScale = 0.5f, buttonsShowDelay = 0, buttonsShowDuration = 0.4f;
    Engine::Curve buttonsShowCurve, buttonsScaleCurve;
    float zoomButtonFadeDuration = 0.2f;
    float scrollShowDelay = 0, scrollShowDuration = 0.6f;
    Engine::Curve scrollShowCurve;
    float fragmentScrollShowDelay = 0, fragmentScrollShowDuration = 0.4f;
    Engine::Curve fragmentScrollShowCurve;

private:
    DESCRIBE(GameplayElementsShowSettings, Engine::Asset, buttonsStartScale, buttonsShowDelay, buttonsShowDuration,
        buttonsShowCurve, buttonsScaleCurve, zoomButtonFadeDuration, scrollShowDelay, scrollShowDuration,
        scrollShowCurve, fragmentScrollShowDelay, fragmentScrollShowDuration, fragmentScrollShowCurve)
};

// The shape of the piece tray and how it moves. Its curves take a cell's distance from the middle: 0 there, 1 at
// `maxDistanceFromCenter`. Those of height take it the other way round.
class PolygonScrollSettings : public Engine::Asset {
public:
    float maxDistanceFromCenter = 500;
    float scrollVelocityCoeff = 1, scrollVelocityReduceCoeff = 1;
    float velocityToSnap = 300, snapDuration = 0.25f;
    Engine::Curve snapAnimationCurve;
    Engine::Curve scrollItemWidthCurve;
    float maxWidthOffset = 0;
    Engine::Curve scrollItemHeightCurve;
    float maxHeightOffset = 0, baseHeightOffset = 0;
    float shiftDuration = 0.5f; // in which the other pieces close the gap of a placed one
    float baseScaleCoeff = 1;
    Engine::Curve scaleFromDistanceCurve;

private:
    DESCRIBE(PolygonScrollSettings, Engine::Asset, maxDistanceFromCenter, scrollVelocityCoeff,
        scrollVelocityReduceCoeff, velocityToSnap, snapDuration, snapAnimationCurve, scrollItemWidthCurve,
        maxWidthOffset, scrollItemHeightCurve, maxHeightOffset, baseHeightOffset, shiftDuration, baseScaleCoeff,
        scaleFromDistanceCurve)
};

// Glints on the picture while the tray is flung.
class PolygonsScrollBlickSettings : public Engine::Asset {
public:
    float blickAppearChance = 0; // from 0 to 1, whenever a cell comes into view

private:
    DESCRIBE(PolygonsScrollBlickSettings, Engine::Asset, blickAppearChance)
};

}
