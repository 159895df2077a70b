#include "legacy/tweens/TweensCurves.h"

#include <cmath>

namespace Modules::Legacy {

DESCRIBED(CurvesData)
DESCRIBED(TweensCurves)

Ref<TweensCurves> TweensCurves::Instance() {
    static Ref<TweensCurves> instance;
    if (!instance) instance = Make<TweensCurves>();
    return instance;
}

std::optional<CurvesData> TweensCurves::FindCurve(const std::string& id) const {
    for (const CurvesData& data : curves)
        if (data.id == id) return data;
    return {};
}

void TweensCurves::AddCurve(std::string id, Curve curve) {
    while (id == "default" || IsCurveExists(id)) id += "_new";
    curves.push_back({std::move(id), std::move(curve)});
}

std::optional<Curve> TweensCurves::GetCurve(const std::string& id) const {
    if (auto found = FindCurve(id)) return found->curve;
    return id == "default" ? std::optional(CurvesData().curve) : std::nullopt;
}

std::vector<std::string> TweensCurves::IdList() const {
    std::vector<std::string> ids{"default"};
    for (const CurvesData& data : curves) ids.push_back(data.id);
    return ids;
}

float AnimationCurveExtention::RoundTo(float x, float step) { return std::nearbyint(x / step) * step; }

void AnimationCurveExtention::RoundEdges(Curve& curve, float startTime, float endTime, float yStep) {
    std::vector<CurveKey> keys = curve.Keys();
    if (keys.size() < 2) return;
    keys.front().time = startTime;
    keys.front().value = RoundTo(keys.front().value, yStep);
    keys.back().time = endTime;
    keys.back().value = RoundTo(keys.back().value, yStep);
    curve.SetKeys(std::move(keys));
}

}
