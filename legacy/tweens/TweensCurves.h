#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

struct CurvesData {
    std::string id = "<enter id>";
    Curve curve = Curve({{0, 0, 0, 1}, {1, 1, 1, 0}});
    CurveKey Begin() const { return curve.Keys().empty() ? CurveKey() : curve.Keys().front(); }
    CurveKey End() const { return curve.Keys().empty() ? CurveKey() : curve.Keys().back(); }
    DESCRIBE(CurvesData, (), id, curve)
};

// Curves by name, for the tools that set up tweens. "default" is always there.
class TweensCurves : public Engine::Asset {
public:
    static Ref<TweensCurves> Instance();
    bool IsCurveExists(const std::string& id) const { return FindCurve(id).has_value(); }
    std::optional<CurvesData> FindCurve(const std::string& id) const;
    // A taken name gets "_new" behind it.
    void AddCurve(std::string id, Curve curve);
    std::optional<Curve> GetCurve(const std::string& id) const;
    std::vector<std::string> IdList() const;

private:
    std::vector<CurvesData> curves;
    DESCRIBE(TweensCurves, Engine::Asset, curves)
};

namespace AnimationCurveExtention {

// Rounds to the nearest multiple; a half goes to the even one.
float RoundTo(float x, float step);
// Gives the first and the last key these times, and values on the grid.
void RoundEdges(Curve& curve, float startTime, float endTime, float yStep);

}

}
