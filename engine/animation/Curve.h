#pragma once

#include <vector>

#include "engine/core/Type.h"

namespace Engine {

ENUMERATION(CurveEnds, Hold, Loop)

ENUMERATION(WeightedMode, None = 0, In = 1, Out = 2, Both = 3)

struct CurveKey {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;
    float inWeight = 1.0f / 3, outWeight = 1.0f / 3; // how far the tangents reach, as parts of the gap between two keys
    WeightedMode weightedMode = WeightedMode::None;
    bool operator==(const CurveKey&) const = default;
    DESCRIBE(CurveKey, (), time, value, inTangent, outTangent, inWeight, outWeight, weightedMode)
};

// A value that changes smoothly over time, through keys with tangents. Without keys it answers the time itself.
class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<CurveKey> keys) { SetKeys(std::move(keys)); }
    // From 0 to 1, starting and landing softly.
    static Curve Smooth() { return Curve({{0, 0}, {1, 1}}); }
    static Curve Line(float fromTime, float fromValue, float toTime, float toValue);

    float Evaluate(float time) const;
    const std::vector<CurveKey>& Keys() const { return keys; }
    void SetKeys(std::vector<CurveKey> value);
    int Count() const { return static_cast<int>(keys.size()); }
    // Answers the key's place, or -1 when there is one at the same time already.
    int AddKey(CurveKey key);
    float Duration() const { return keys.empty() ? 1 : keys.back().time; }
    bool operator==(const Curve&) const = default;
    void OnAfterRead() { SetKeys(std::move(keys)); } // a file may name them in any order

private:
    std::vector<CurveKey> keys;
    CurveEnds ends = CurveEnds::Hold;
    DESCRIBE(Curve, (), keys, ends)
};

}
