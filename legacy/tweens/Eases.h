#pragma once

#include <functional>

#include "engine/animation/Curve.h"
#include "legacy/tweens/ActionTween.h"

namespace HalvexTween {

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
