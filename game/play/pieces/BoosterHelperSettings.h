#pragma once

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace Game {

// One step of the booster: the more often it is prolonged, the more it does.
struct BoosterHelpStateInfo {
    int additionalPolygonsCount = 0; // pieces that follow one placed by the player
    float additionalTime = 0;        // seconds
    DESCRIBE(BoosterHelpStateInfo, (), additionalPolygonsCount, additionalTime)
};

class BoosterHelperSettings : public Engine::Asset {
public:
    int userActionsBeforeSuggestion = 0;
    std::vector<BoosterHelpStateInfo> boosterHelpStateInfos;
    float flyingDuration = 0.5f, delayBeforeNext = 0.2f; // seconds
    Engine::Curve polygonFlyCurve, polygonFlyCurveX;     // along the way, and sideways
    float maxXFlightOffset = 0, minOffsetToUseDefault = 0;
    bool shouldUseDefaultOffsetX = false;

private:
    DESCRIBE(BoosterHelperSettings, Engine::Asset, userActionsBeforeSuggestion, boosterHelpStateInfos, flyingDuration,
        delayBeforeNext, polygonFlyCurve, polygonFlyCurveX, maxXFlightOffset, minOffsetToUseDefault,
        shouldUseDefaultOffsetX)
};

}
