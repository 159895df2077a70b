#pragma once

#include <vector>

#include "legacy/tweens/TweenComponents.h"

namespace Modules::Legacy {

class GUIControl;

// When a part of a control comes and goes. Each variance spreads its delay by chance, half of it to either side.
struct ShowableObject {
    float showDelay = 0, showDelayVariance = 0, hideDelay = 0, hideDelayVariance = 0;
    DESCRIBE(ShowableObject, (), showDelay, showDelayVariance, hideDelay, hideDelayVariance)
};
struct TweenData : ShowableObject {
    Ref<Tweener> tween;
    float showDurationScale = 1, hideDurationScale = 1;
    DESCRIBE(TweenData, ShowableObject, tween, showDurationScale, hideDurationScale)
};
struct ControlData : ShowableObject {
    Ref<GUIControl> control;
    DESCRIBE(ControlData, ShowableObject, control)
};

// Shows and hides a tree of tweens and other controls, and tells when all of it has come to rest.
class GUIControl : public Component {
public:
    using FinishedCallback = Callback<void(GUIControl&)>;
    std::vector<TweenData> tweensData;
    std::vector<ControlData> controlsData;
    // A control with this mark doesn't count when somebody asks whether the tree above it is shown or hidden.
    bool notUsedForScreenAnimatingCondition = false;

    // Below an inactive object everything jumps to its end; nobody is called back when that shows it.
    virtual void Show(FinishedCallback onFinished = {}, bool immediately = false, float delay = 0);
    virtual void Hide(FinishedCallback onFinished = {}, bool immediately = false, float delay = 0);
    // Starts the tweens and the controls below on their way, and doesn't wait for them.
    virtual void HideControls(bool immediately = false, float delay = 0);
    void ShowImmediately() { Show({}, true); }
    void HideImmediately() { Hide({}, true); }
    // For calls by name.
    void ShowDefault() { Show(); }
    void HideDefault() { Hide(); }

    bool IsShown() const { return IsAt(true); }
    bool IsHidden() const { return IsAt(false); }
    bool IsAnimating() const { return !IsHidden() && !IsShown(); }
    float ShowDuration() const { return DurationOf(true); }
    float HideDuration() const { return DurationOf(false); }

    void ActivateControl() { SetControlActive(true); }
    void DeactivateControl() { SetControlActive(false); }
    void DeactivateObjectsToHide() { SetObjectsActive(false); }

protected:
    // One that was switched off on its way comes to its end all the same.
    void OnEnable() override {
        if (isMoving) wait = StartRoutine(WaitForRest());
    }

private:
    void TellAtRest(FinishedCallback onFinished, bool isShowing);
    Routine WaitForRest();
    void ComeToRest();
    bool IsAt(bool isShown) const;
    float DurationOf(bool isShown) const;
    void SetControlActive(bool value);
    void SetObjectsActive(bool value);

    bool isAnimatingIgnoreTimeScale = false;
    std::vector<Ref<SceneObject>> deactivateOnHideObjects;
    std::vector<FinishedCallback> waiting;
    bool isMoving = false, isShowing = false;
    RoutineHandle wait;
    DESCRIBE(GUIControl, Component, tweensData, controlsData, notUsedForScreenAnimatingCondition,
        isAnimatingIgnoreTimeScale, deactivateOnHideObjects, isMoving, isShowing)
    static void DescribeAttributes(Type& type);
};

// A control that bounces while it is shown.
class GUIBounceControl : public GUIControl {
public:
    void Show(FinishedCallback onFinished = {}, bool immediately = false, float delay = 0) override;
    void Hide(FinishedCallback onFinished = {}, bool immediately = false, float delay = 0) override;
    void Play();
    void Stop(bool immediately = false);
    void SetLoop(bool value) { loopBounce = value; }
    bool IsActive() const { return isActive; }
    Ref<TweenScale> BounceTween();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void OnBounceDone(Tweener& tween);

    Ref<TweenScale> bounceTween;
    bool loopBounce = false;
    float startDelay = 0, middleDelay = 0;
    bool randomMiddleDelay = false;
    float randomMiddleDelayPercent = 0;
    float duration = 0.8f;
    // After so many seconds the bouncing pauses for so long. Without a positive time it never does.
    float bounceSessionTime = -1, bounceSessionDelay = -1;
    float sessionTime = 0;
    bool isActive = false;
    DESCRIBE(GUIBounceControl, GUIControl, bounceTween, loopBounce, startDelay, middleDelay, randomMiddleDelay,
        randomMiddleDelayPercent, duration, bounceSessionTime, bounceSessionDelay, isActive)
    static void DescribeAttributes(Type& type) { type.AddMethod("Play", &GUIBounceControl::Play); }
};

}
