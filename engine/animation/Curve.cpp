#include "engine/animation/Curve.h"

#include <algorithm>
#include <cmath>

namespace Engine {

DESCRIBED(CurveKey)
DESCRIBED(Curve)

void Curve::SetKeys(std::vector<CurveKey> value) {
    keys = std::move(value);
    std::stable_sort(keys.begin(), keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue) {
    float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

int Curve::AddKey(CurveKey key) {
    auto place = std::lower_bound(
        keys.begin(), keys.end(), key, [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
    if (place != keys.end() && place->time == key.time) return -1;
    place = keys.insert(place, key);
    return static_cast<int>(place - keys.begin());
}

static float BetweenWeighted(const CurveKey& from, const CurveKey& to, float time) {
    float length = to.time - from.time;
    float outReach =
        static_cast<int>(from.weightedMode) & static_cast<int>(WeightedMode::Out) ? from.outWeight : 1.0f / 3;
    float inReach = static_cast<int>(to.weightedMode) & static_cast<int>(WeightedMode::In) ? to.inWeight : 1.0f / 3;
    float x1 = outReach, x2 = 1 - inReach, wanted = (time - from.time) / length;
    auto bezier = [](float a, float b, float c, float d, float t) {
        float s = 1 - t;
        return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
    };
    // The time along the curve only grows, so halving finds the place.
    float low = 0, high = 1, t = wanted;
    for (int i = 0; i < 24; i++) {
        t = (low + high) / 2;
        (bezier(0, x1, x2, 1, t) < wanted ? low : high) = t;
    }
    return bezier(from.value, from.value + from.outTangent * outReach * length,
        to.value - to.inTangent * inReach * length, to.value, t);
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return time;
    float first = keys.front().time, last = keys.back().time;
    if (ends == CurveEnds::Loop && last > first) {
        time = std::fmod(time - first, last - first) + first;
        if (time < first) time += last - first;
    }
    if (!(time > first)) return keys.front().value;
    if (time >= last) return keys.back().value;
    auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    const CurveKey &from = *(next - 1), &to = *next;
    if (std::isinf(from.outTangent) || std::isinf(to.inTangent)) return from.value; // a step
    if (from.weightedMode != WeightedMode::None || to.weightedMode != WeightedMode::None)
        return BetweenWeighted(from, to, time);
    float length = to.time - from.time, t = (time - from.time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * from.outTangent * length +
        (-2 * t3 + 3 * t2) * to.value + (t3 - t2) * to.inTangent * length;
}

}
