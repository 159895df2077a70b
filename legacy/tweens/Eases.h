#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"
#include "legacy/tweens/ActionTween.h"

namespace HalvexTween {

using namespace Engine;

struct TweenCurvesCollectionItem {
    std::string Tag;
    Curve curve = Curve::Line(0, 0, 1, 1);
    bool operator==(const TweenCurvesCollectionItem&) const = default;
    DESCRIBE(TweenCurvesCollectionItem, (), Tag, curve)
};

// The curves that eases name.
class TweenCurvesCollection : public Asset {
public:
    static constexpr const char* ASSET_PATH = "TweenCurvesCollection";
    // Empty when there is no such resource.
    static Ref<TweenCurvesCollection> Instance();

    int Count() const { return static_cast<int>(items.size()); }
    // Throws when there is none at this place, as RemoveAt does.
    const TweenCurvesCollectionItem& operator[](int index) const;
    void Add(TweenCurvesCollectionItem item) { items.push_back(std::move(item)); }
    // False when it wasn't there.
    bool Remove(const TweenCurvesCollectionItem& item);
    void RemoveAt(int index);
    void Clear() { items.clear(); }
    // The first with this tag; null when there is none.
    const TweenCurvesCollectionItem* FindItem(const std::string& tag) const;

private:
    std::vector<TweenCurvesCollectionItem> items;
    DESCRIBE(TweenCurvesCollection, Asset, items)
};

// Runs a tween with another progress.
class TweenEase : public TweenInterval {
public:
    TweenEase(IntervalTween tween, std::function<float(float)> ease)
        : TweenInterval(tween->Duration()), tween(std::move(tween)), ease(std::move(ease)) {}
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override {
        TweenInterval::Start(newTarget);
        tween->Start(newTarget, isAtEnd);
    }
    void Stop() override {
        tween->Stop();
        TweenInterval::Stop();
    }
    void Update(float progress) override { tween->Update(ease(progress)); }

private:
    IntervalTween tween;
    std::function<float(float)> ease;
};

IntervalTween EaseBackIn(IntervalTween tween, float overshoot = 1.70158f);
IntervalTween EaseBackOut(IntervalTween tween, float overshoot = 1.70158f);
IntervalTween EaseBackInOut(IntervalTween tween, float overshoot = 1.70158f);
IntervalTween EaseBounceIn(IntervalTween tween);
IntervalTween EaseBounceOut(IntervalTween tween);
IntervalTween EaseBounceInOut(IntervalTween tween);
// A period of 0 stands for the usual one.
IntervalTween EaseElasticIn(IntervalTween tween, float period = 0);
IntervalTween EaseElasticOut(IntervalTween tween, float period = 0);
IntervalTween EaseElasticInOut(IntervalTween tween, float period = 0);
IntervalTween EaseExponentialIn(IntervalTween tween);
IntervalTween EaseExponentialOut(IntervalTween tween);
IntervalTween EaseExponentialInOut(IntervalTween tween);
// These take the progress to a power.
IntervalTween EaseRateIn(IntervalTween tween, float rate);
IntervalTween EaseRateOut(IntervalTween tween, float rate);
IntervalTween EaseRateInOut(IntervalTween tween, float rate);
IntervalTween EaseSinIn(IntervalTween tween);
IntervalTween EaseSinOut(IntervalTween tween);
IntervalTween EaseSinInOut(IntervalTween tween);
IntervalTween EaseCurve(Curve curve, IntervalTween tween);
// Takes a curve of the collection; throws KeyNotFoundError when it isn't there.
IntervalTween EaseCurve(const std::string& tag, IntervalTween tween);

}
