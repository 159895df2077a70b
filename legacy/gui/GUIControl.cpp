#include "legacy/gui/GUIControl.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace Modules::Legacy {

DESCRIBED(ShowableObject)
DESCRIBED(TweenData)
DESCRIBED(ControlData)
DESCRIBED(GUIControl)
DESCRIBED(GUIBounceControl)

void GUIControl::DescribeAttributes(Type& type) {
    type.AddMethod("Show", &GUIControl::ShowDefault);
    type.AddMethod("Hide", &GUIControl::HideDefault);
    type.AddMethod("ShowImmediately", &GUIControl::ShowImmediately);
    type.AddMethod("HideImmediately", &GUIControl::HideImmediately);
}

static float Jittered(float delay, float variance) { return delay + Random::Range(-variance / 2, variance / 2); }

void GUIControl::Show(FinishedCallback onFinished, bool immediately, float delay) {
    // Nobody is called back from below an inactive object.
    if (!Owner().IsActiveInHierarchy()) waiting.clear();
    Owner().SetActive(true);
    SetObjectsActive(true);
    immediately = immediately || !Owner().IsActiveInHierarchy();
    for (const TweenData& data : tweensData) {
        if (!data.tween) continue;
        data.tween->scaleDuration = data.showDurationScale;
        if (immediately) {
            data.tween->SetEndStateImmediately();
            data.tween->SetEnabled(false);
        } else {
            data.tween->SetBeginStateImmediately();
            data.tween->SetEndState(Jittered(data.showDelay, data.showDelayVariance) + delay);
        }
    }
    for (const ControlData& data : controlsData)
        if (data.control) data.control->Show({}, immediately, Jittered(data.showDelay, data.showDelayVariance) + delay);
    if (Owner().IsActiveInHierarchy()) TellAtRest(std::move(onFinished), true);
}

void GUIControl::Hide(FinishedCallback onFinished, bool immediately, float delay) {
    immediately = immediately || !Owner().IsActiveInHierarchy();
    HideControls(immediately, delay);
    if (!immediately) return TellAtRest(std::move(onFinished), false);
    SetObjectsActive(false);
    if (onFinished) onFinished(*this);
}

void GUIControl::HideControls(bool immediately, float delay) {
    for (const TweenData& data : tweensData) {
        if (!data.tween) {
            Log::Error(Owner().Name() + ": Tween on GUIControl component not set!");
            continue;
        }
        data.tween->scaleDuration = data.hideDurationScale;
        if (immediately) {
            data.tween->SetBeginStateImmediately();
            data.tween->SetEnabled(false);
        } else {
            data.tween->SetBeginState(Jittered(data.hideDelay, data.hideDelayVariance) + delay);
        }
    }
    for (const ControlData& data : controlsData) {
        if (data.control)
            data.control->Hide({}, immediately, Jittered(data.hideDelay, data.hideDelayVariance) + delay);
        else
            Log::Error(Owner().Name() + ": Child control on GUIControl component not set!");
    }
}

void GUIControl::TellAtRest(FinishedCallback onFinished, bool isToBeShown) {
    if (onFinished) waiting.push_back(std::move(onFinished));
    StopRoutine(wait);
    isShowing = isToBeShown;
    isMoving = true;
    wait = StartRoutine(WaitForRest());
}

Routine GUIControl::WaitForRest() {
    while (IsAnimating()) {
        if (isAnimatingIgnoreTimeScale)
            co_await RealSeconds(0.1f);
        else
            co_await Seconds(0.1f);
    }
    ComeToRest();
    // Without tweens it is shown and hidden at once.
    if (!IsHidden() || (isShowing && IsShown())) co_return;
    SetObjectsActive(false);
    Vector3 scale = GetTransform().LocalScale();
    if (scale.x >= 0.01f && scale.y >= 0.01f) co_return;
    auto below = Owner().GetComponentsBelow<GUIControl>();
    Owner().SetActive(false);
    // What was still going away on it has gone with it.
    for (const auto& control : below)
        if (control && control->isMoving && !control->isShowing) {
            control->HideControls(true);
            control->ComeToRest();
        }
}

void GUIControl::ComeToRest() {
    isMoving = false;
    for (const auto& callback : std::exchange(waiting, {})) callback(*this);
}

bool GUIControl::IsAt(bool isShown) const {
    for (const TweenData& data : tweensData) {
        if (!data.tween || data.tween->notUsedForScreenAnimatingCondition) continue;
        if (!(isShown ? data.tween->IsEndStateSet() : data.tween->IsBeginStateSet())) return false;
    }
    for (const ControlData& data : controlsData)
        if (data.control && !data.control->notUsedForScreenAnimatingCondition && !data.control->IsAt(isShown))
            return false;
    return true;
}

float GUIControl::DurationOf(bool isShown) const {
    float longest = 0;
    for (const TweenData& data : tweensData)
        if (data.tween)
            longest = std::max(longest,
                isShown ? data.showDelay + data.tween->duration * data.showDurationScale
                        : data.hideDelay + data.tween->duration * data.hideDurationScale);
    for (const ControlData& data : controlsData)
        if (data.control)
            longest =
                std::max(longest, (isShown ? data.showDelay : data.hideDelay) + data.control->DurationOf(isShown));
    return longest;
}

void GUIControl::SetControlActive(bool value) {
    Owner().SetActive(value);
    for (const TweenData& data : tweensData)
        if (data.tween) data.tween->Owner().SetActive(value);
    for (const ControlData& data : controlsData)
        if (data.control) data.control->SetControlActive(value);
}

void GUIControl::SetObjectsActive(bool value) {
    for (const auto& object : deactivateOnHideObjects)
        if (object) object->SetActive(value);
}

Ref<TweenScale> GUIBounceControl::BounceTween() {
    if (!bounceTween) bounceTween = Owner().NeedComponent<TweenScale>();
    return bounceTween;
}

void GUIBounceControl::Show(FinishedCallback onFinished, bool immediately, float delay) {
    GUIControl::Show(std::move(onFinished), immediately, delay);
    Play();
}

void GUIBounceControl::Hide(FinishedCallback onFinished, bool immediately, float delay) {
    GUIControl::Hide(std::move(onFinished), immediately, delay);
    Stop();
}

void GUIBounceControl::Play() {
    BounceTween()->duration = duration;
    bounceTween->SetBeginStateImmediately();
    isActive = true;
    sessionTime = 0;
    bounceTween->SetEndState(startDelay, Bind(this, &GUIBounceControl::OnBounceDone));
}

void GUIBounceControl::Stop(bool immediately) {
    isActive = false;
    if (!immediately) return;
    BounceTween()->SetOnFinishedDelegate({});
    bounceTween->SetBeginStateImmediately();
    bounceTween->SetEnabled(false);
}

void GUIBounceControl::OnBounceDone(Tweener& tween) {
    tween.SetOnFinishedDelegate({});
    isActive = isActive && loopBounce && Owner().IsActiveInHierarchy();
    if (!isActive) return;
    tween.SetBeginStateImmediately();
    float delay = middleDelay;
    if (randomMiddleDelay)
        delay += middleDelay * Random::Range(-randomMiddleDelayPercent, randomMiddleDelayPercent) / 100;
    if (bounceSessionTime > 0 && bounceSessionTime < sessionTime) {
        sessionTime = -bounceSessionDelay;
        delay += bounceSessionDelay;
    }
    tween.SetEndState(delay, Bind(this, &GUIBounceControl::OnBounceDone));
}

void GUIBounceControl::Update() {
    if (isActive) sessionTime += Time::Delta();
}
void GUIBounceControl::OnEnable() {
    GUIControl::OnEnable();
    if (!isActive) return;
    BounceTween()->SetEnabled(true);
    bounceTween->SetOnFinishedDelegate(Bind(this, &GUIBounceControl::OnBounceDone));
}
void GUIBounceControl::OnDisable() {
    // The same tween may be on its way to hide the object.
    if (isActive && bounceTween) bounceTween->SetEnabled(false);
}

}
