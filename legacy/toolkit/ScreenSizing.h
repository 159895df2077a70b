#pragma once

#include "engine/scene/Transform.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// The size of the screen, in the measures that the toolkit's screens were drawn for.
namespace ScreenDimensions {

int Width();
int Height();
float AndroidScreenMultiplier();
bool IsAndroidDeviceTall();

}

// The screen for which sizes were chosen.
class SizeHelperSettings : public General::ScriptableSingleton<SizeHelperSettings> {
public:
    int baseHeight = 1136, baseWidth = 640;
    bool isLayoutUpdaterUseScreenDimensions = false; // for tools
    DESCRIBE(SizeHelperSettings, Engine::Asset, baseHeight, baseWidth, isLayoutUpdaterUseScreenDimensions)
};

ENUMERATION(SizeFactor, One, MaxFactor, MinFactor, TwoFactor, HeightFactor, WidthFactor, MirrorTwoFactor,
    OnlyWidhtFactor, OnlyHeightFactor)
ENUMERATION(Fit, DontFit, Height, Width, Full)
ENUMERATION(RoundFloatEnum, DontRoundFloat = -1, RoundToInteger, RoundTo1DiginAfterPoint, RoundTo2DiginAfterPoint,
    RoundTo3DiginAfterPoint, RoundTo4DiginAfterPoint)

// How much larger this screen is than the one that sizes were chosen for. Decided at the first question, for good.
namespace SizeHelper {

float HeightFactor();
float WidthFactor();
inline float Factor() { return HeightFactor() / WidthFactor(); }
inline Vector2 Factors() { return {WidthFactor(), HeightFactor()}; }
inline float MaxFactor() { return std::max(HeightFactor(), WidthFactor()); }
inline float MinFactor() { return std::min(HeightFactor(), WidthFactor()); }

// Rounds halves away from zero.
float RoundFloat(float value, RoundFloatEnum precision);
inline Vector2 RoundVector2(Vector2 value, RoundFloatEnum precision) {
    return {RoundFloat(value.x, precision), RoundFloat(value.y, precision)};
}
inline Vector3 RoundVector3(Vector3 value, RoundFloatEnum precision) {
    return {RoundVector2(Vector2(value), precision), RoundFloat(value.z, precision)};
}
// These leave the vector's z as it is.
Vector3 RecalculateByFactor(Vector3 value, SizeFactor factor);
Vector3 RecalculateByFit(Vector3 value, Fit fit, bool half = false);
float RecalculateValue(float value, SizeFactor factor);
// The value scaled by the factor, fitted, then rounded.
Vector3 Recalculate(Vector3 value, SizeFactor factor, RoundFloatEnum precision = RoundFloatEnum::DontRoundFloat,
    Fit fit = Fit::DontFit, bool half = false);

}

}
