/*
 * Wraps tweens in a TweenEase that bends their progress, and manages the curves that can be asked
 * for by tag. An ease function builds a function from progress to progress and gives it to Make
 * together with the tween. Several families need just one formula, the In form: 1 - in(1 - t)
 * turns it into the Out form, and InOut joins the two. Tagged curves come from the asset that
 * Instance loads when it is first needed.
 */
#include "legacy/tweens/Eases.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Ease.h"
#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"

namespace HalvexTween {

DESCRIBED(TweenCurvesCollectionItem)
DESCRIBED(TweenCurvesCollection)

static IntervalTween Make(IntervalTween tween, std::function<float(float)> ease) {
    // TweenEase asks the tween for its duration at once, so the tween mustn't be null.
    return std::make_shared<TweenEase>(std::move(tween), std::move(ease));
}
// The engine's eases know a start, a change and a duration; here the progress goes from 0 to 1.
static IntervalTween Make(IntervalTween tween, ::Ease::EaseDelegate ease) {
    return Make(std::move(tween), [=](float t) { return ease(t, 0, 1, 1); });
}
// Eases in over the first half, and does the same backwards over the second.
static std::function<float(float)> InOut(std::function<float(float)> in) {
    // With in(t) = t * t, 0.25 gives 0.125 and 0.75 gives 0.875. The halves meet at 0.5 only if
    // in(1) is 1.
    return [=](float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; };
}
static float BackIn(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }
// The power alone gives about 0.001 at 0, so the tween would begin with a small leap.
static float ExponentialIn(float t) { return t == 0 ? 0 : std::exp2(10 * (t - 1)); }
// Below 0, where other eases may lead, there are no roots.
static float Power(float t, float exponent) { return std::pow(std::max(t, 0.0f), exponent); }
// Bounces, but meets both ends exactly.
static float Bounce(float t) { return t == 0 || t == 1 ? t : ::Ease::Bounce::EaseOut(t, 0, 1, 1); }

IntervalTween EaseBackIn(IntervalTween tween, float overshoot) {
    return Make(tween, [=](float t) { return BackIn(t, overshoot); });
}
IntervalTween EaseBackOut(IntervalTween tween, float overshoot) {
    return Make(tween, [=](float t) { return 1 - BackIn(1 - t, overshoot); });
}
IntervalTween EaseBackInOut(IntervalTween tween, float overshoot) {
    return Make(tween, InOut([=](float t) { return BackIn(t, overshoot); }));
}
IntervalTween EaseBounceIn(IntervalTween tween) {
    // Bounce is already an Out form, so it is turned round to get the In form, which InOut needs
    // too.
    return Make(tween, [](float t) { return 1 - Bounce(1 - t); });
}
IntervalTween EaseBounceOut(IntervalTween tween) {
    return Make(tween, [](float t) { return Bounce(t); });
}
IntervalTween EaseBounceInOut(IntervalTween tween) {
    return Make(tween, InOut([](float t) { return 1 - Bounce(1 - t); }));
}
IntervalTween EaseElasticIn(IntervalTween tween, float period) {
    return Make(tween, [=](float t) { return ::Ease::Elastic::EaseIn(t, 0, 1, 1, 0, period); });
}
IntervalTween EaseElasticOut(IntervalTween tween, float period) {
    return Make(tween, [=](float t) { return ::Ease::Elastic::EaseOut(t, 0, 1, 1, 0, period); });
}
IntervalTween EaseElasticInOut(IntervalTween tween, float period) {
    return Make(tween, [=](float t) { return ::Ease::Elastic::EaseInOut(t, 0, 1, 1, 0, period); });
}
IntervalTween EaseExponentialIn(IntervalTween tween) { return Make(tween, ExponentialIn); }
IntervalTween EaseExponentialOut(IntervalTween tween) {
    return Make(tween, [](float t) { return 1 - ExponentialIn(1 - t); });
}
IntervalTween EaseExponentialInOut(IntervalTween tween) { return Make(tween, InOut(ExponentialIn)); }
IntervalTween EaseRateIn(IntervalTween tween, float rate) {
    return Make(tween, [=](float t) { return Power(t, rate); });
}
IntervalTween EaseRateOut(IntervalTween tween, float rate) {
    // This is the inverse of EaseRateIn, not its mirror image: with a rate of 2, 0.25 gives 0.5,
    // where the mirror would give 0.4375. The rate mustn't be 0.
    return Make(tween, [=](float t) { return Power(t, 1 / rate); });
}
IntervalTween EaseRateInOut(IntervalTween tween, float rate) {
    return Make(tween, InOut([=](float t) { return Power(t, rate); }));
}
IntervalTween EaseSinIn(IntervalTween tween) { return Make(tween, &::Ease::Sine::EaseIn); }
IntervalTween EaseSinOut(IntervalTween tween) { return Make(tween, &::Ease::Sine::EaseOut); }
IntervalTween EaseSinInOut(IntervalTween tween) { return Make(tween, &::Ease::Sine::EaseInOut); }
IntervalTween EaseCurve(Curve curve, IntervalTween tween) {
    return Make(tween, [=](float t) { return curve.Evaluate(t); });
}

IntervalTween EaseCurve(const std::string& tag, IntervalTween tween) {
    auto collection = TweenCurvesCollection::Instance();
    // A missing collection and a missing tag end in the same error.
    const TweenCurvesCollectionItem* item = collection ? collection->FindItem(tag) : nullptr;
    if (!item) throw KeyNotFoundError("There is no tween curve with tag '" + tag + "'");
    return EaseCurve(item->curve, std::move(tween));
}

Ref<TweenCurvesCollection> TweenCurvesCollection::Instance() {
    static Ref<TweenCurvesCollection> instance;
    // A failed search isn't remembered, so each call tries again until the resource is there.
    if (!instance && Resources::Has(ASSET_PATH)) instance = Resources::Load<TweenCurvesCollection>(ASSET_PATH);
    return instance;
}

const TweenCurvesCollectionItem& TweenCurvesCollection::operator[](int index) const {
    if (index < 0 || index >= Count()) throw ArgumentOutOfRangeError("index");
    return items[index];
}

bool TweenCurvesCollection::Remove(const TweenCurvesCollectionItem& item) {
    // Tag and curve must both be equal; of several equal items just the first goes.
    auto found = std::find(items.begin(), items.end(), item);
    if (found == items.end()) return false;
    items.erase(found);
    return true;
}

void TweenCurvesCollection::RemoveAt(int index) {
    if (index < 0 || index >= Count()) throw ArgumentOutOfRangeError("index");
    // Erasing moves the later items, so references and pointers got earlier from operator[] and
    // FindItem may no longer hold.
    items.erase(items.begin() + index);
}

const TweenCurvesCollectionItem* TweenCurvesCollection::FindItem(const std::string& tag) const {
    // Add doesn't refuse a tag that is already there, so a later item with the same tag stays
    // hidden until the first is removed.
    auto found = std::find_if(items.begin(), items.end(), [&](const auto& item) { return item.Tag == tag; });
    return found == items.end() ? nullptr : &*found;
}

}
