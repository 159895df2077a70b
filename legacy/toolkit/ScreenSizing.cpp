/*
 * Converts the device's screen into reference pixels and resizes vectors by how that compares with
 * the base size in SizeHelperSettings. ScreenDimensions asks the application for the screen at
 * each call, whereas the two base factors keep their first result, so after a change of screen a
 * fit follows it and a factor doesn't. Recalculate runs the whole chain: factor, then fit, then
 * rounding.
 */
#include "legacy/toolkit/ScreenSizing.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Application.h"
#include "legacy/textures/brimSystem.h"

namespace Modules::Legacy {

DESCRIBED(SizeHelperSettings)

namespace ScreenDimensions {

static std::pair<float, float> Sides() {
    Vector2 screen = Application::ScreenSize();
    return std::minmax({screen.x, screen.y});
}

static int Scaled(float pixels) {
    // A retina 640 x 1136 screen has the multiplier 2272 / 1136 = 2 and gives 1280 x 2272; without
    // retina the half brings it back to 640 x 1136.
    int size = int(pixels * AndroidScreenMultiplier() * (brimSystem::IsRetina() ? 1 : 0.5f));
    // Odd sizes go up to the next even one: 2499 becomes 2500.
    return size + size % 2;
}

// 1080 x 2160 is tall, as 1080 * 1.9 = 2052; 1080 x 1920 isn't. Sides sorts the two, so the
// orientation doesn't matter.
bool IsAndroidDeviceTall() { return Sides().first * 1.9f <= Sides().second; }
// The reference screen is 2272 pixels long.
float AndroidScreenMultiplier() { return 2272 / Sides().second * (IsAndroidDeviceTall() ? 1.1f : 1); }
int Width() { return Scaled(Application::ScreenSize().x); }
int Height() { return Scaled(Application::ScreenSize().y); }

}

namespace SizeHelper {

float HeightFactor() {
    static const float factor = float(ScreenDimensions::Height()) / float(SizeHelperSettings::Instance()->baseHeight);
    return factor;
}
float WidthFactor() {
    static const float factor = float(ScreenDimensions::Width()) / float(SizeHelperSettings::Instance()->baseWidth);
    return factor;
}

float RoundFloat(float value, RoundFloatEnum precision) {
    if (precision == RoundFloatEnum::DontRoundFloat) return value;
    // The enumerator's number is the count of decimals: with 2 the grid is 100, and 1.236 becomes
    // 1.24. The -1 of DontRoundFloat has to return before this, or it would round to tens.
    float grid = std::pow(10.0f, float(precision));
    return std::round(value * grid) / grid;
}

Vector3 RecalculateByFactor(Vector3 value, SizeFactor factor) {
    float width = WidthFactor(), height = HeightFactor();
    switch (factor) {
    case SizeFactor::One: break;
    case SizeFactor::MaxFactor: return value * Vector3(MaxFactor(), MaxFactor(), 1);
    case SizeFactor::MinFactor: return value * Vector3(MinFactor(), MinFactor(), 1);
    case SizeFactor::TwoFactor: return value * Vector3(width, height, 1);
    case SizeFactor::HeightFactor: return value * Vector3(height, height, 1);
    case SizeFactor::WidthFactor: return value * Vector3(width, width, 1);
    case SizeFactor::MirrorTwoFactor: return value * Vector3(height, width, 1);
    case SizeFactor::OnlyWidhtFactor: return value * Vector3(width, 1, 1);
    case SizeFactor::OnlyHeightFactor: return value * Vector3(1, height, 1);
    }
    return value;
}

Vector3 RecalculateByFit(Vector3 value, Fit fit, bool half) {
    float part = half ? 0.5f : 1;
    // A fitted side is replaced, not scaled, so whatever the factor made of it before is lost.
    if (fit == Fit::Width || fit == Fit::Full) value.x = float(ScreenDimensions::Width()) * part;
    if (fit == Fit::Height || fit == Fit::Full) value.y = float(ScreenDimensions::Height()) * part;
    return value;
}

float RecalculateValue(float value, SizeFactor factor) {
    // A single number has no axes to tell apart, so factors that treat x and y differently leave
    // it unchanged.
    bool isUniform = factor == SizeFactor::MaxFactor || factor == SizeFactor::MinFactor ||
        factor == SizeFactor::HeightFactor || factor == SizeFactor::WidthFactor;
    return isUniform ? RecalculateByFactor(Vector3(value), factor).x : value;
}

Vector3 Recalculate(Vector3 value, SizeFactor factor, RoundFloatEnum precision, Fit fit, bool half) {
    return RoundVector3(RecalculateByFit(RecalculateByFactor(value, factor), fit, half), precision);
}

}

}
