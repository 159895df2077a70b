#pragma once

#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/core/Errors.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

ENUMERATION(Method, Linear, EaseIn, EaseOut, EaseInOut)
ENUMERATION(Style, Once, Loop, PingPong)

// Shapes a progress from 0 to 1. The steep forms start and land more softly.
float ApplyMethod(float progress, Method method, bool isSteep = true);
// The curve of a tween for which nobody has drawn another.
Curve DefaultCurve();

class Tweener;
using TweenCallback = Callback<void(Tweener&)>;

// A change that somebody waits for.
class ITweener : public Engine::Interface {
public:
    virtual void AddOnFinishedDelegate(TweenCallback callback) = 0;
    virtual void RemoveOnFinishedDelegate(const TweenCallback& callback) = 0;
    virtual void SetOnFinishedDelegate(TweenCallback callback) = 0;
    // The object that is changed.
    virtual std::string TargetName() const = 0;
    virtual bool IsRun() const = 0;
};

// A change between two states, which somebody else drives.
class ITweenerMini : public Engine::Interface {
public:
    virtual bool IsBeginStateSet() const = 0;
    virtual bool IsEndStateSet() const = 0;
    virtual void SetBeginState(float delaySeconds, TweenCallback callback) = 0;
    virtual void SetEndState(float delaySeconds, TweenCallback callback) = 0;
    virtual void SetBeginStateImmediately() = 0;
    virtual void SetEndStateImmediately() = 0;
};

// What to call when something has finished: a method by name, or a callback.
struct InvokeData {
    Ref<Component> script; // or any other on its object
    std::string method;
    Action toDo;
    bool isTrigger = false; // forgets everything when there was nothing to call

    // False when there was nothing to call.
    bool Call(float delay = 0);
    void Reset();
    DESCRIBE(InvokeData, (), script, method, isTrigger)
};

// Has a clock of its own, which goes on while the game stands still.
class IgnoreTimeScale : public Component {
public:
    float RealTime() const { return realTime; }

protected:
    void OnEnable() override;
    // Answers the seconds since the last call, at most one. What is less than a hundredth of a millisecond counts the
    // next time.
    float UpdateRealDeltaTime();

private:
    float realTime = 0, lastRealTime = 0, actual = 0;
    bool timeStarted = false;
    DESCRIBE(IgnoreTimeScale, Component)
};

// Changes something of its object while it is enabled: forward to its end state or back to its begin state.
class Tweener : public IgnoreTimeScale, public ITweener, public ITweenerMini {
public:
    static constexpr float TWEEN_FACTOR_EPSILON = 0.001f;

    Method method = Method::Linear;
    Style style = Style::Once;
    Curve animationCurve = DefaultCurve();
    bool useCurve = false, ignoreTimeScale = true;
    float duration = 1, scaleDuration = 1;
    bool steeperCurves = true;
    InvokeData invokeWhenFinished;
    bool notUsedForScreenAnimatingCondition = false;

    // The object's tween of type T, added when it has none, at its begin state.
    template <class T> static Ref<T> InitGO(SceneObject& object) {
        Ref<T> tween = object.NeedComponent<T>();
        tween->factor = 0;
        tween->SetDelay(0);
        return tween;
    }
    template <class T> static Ref<T> InitGO(SceneObject& object, float newDuration) {
        Ref<T> tween = InitGO<T>(object);
        tween->duration = newDuration;
        return tween;
    }

    // On an object that isn't active yet it begins when that is.
    void Play(bool forward);
    // Waits again before it next moves.
    void SetDelay(float seconds) {
        started = false;
        delay = seconds;
    }
    bool IsReversed() const { return isReversed; }
    void SetReversed(bool value) { isReversed = value; }
    void Reverse() { isReversed = !isReversed; }
    void ResetTween(bool isFinished = false);
    void ResetScaleDuration() { scaleDuration = 1; }
    void SwitchOnCurve() { useCurve = true; }
    void SwitchOffCurve() { useCurve = false; }

    float Factor() const { return factor; }
    bool IsRun() const override { return IsEnabled(); }
    bool IsBeginStateSet() const override { return !IsEnabled() && factor < TWEEN_FACTOR_EPSILON; }
    bool IsEndStateSet() const override { return !IsEnabled() && factor > 1 - TWEEN_FACTOR_EPSILON; }
    // On an inactive object they take effect, and call back, at once. The callback takes the place of the earlier ones.
    void SetBeginState(float delaySeconds = 0, TweenCallback callback = {}) override {
        GoTo(false, delaySeconds, std::move(callback));
    }
    void SetEndState(float delaySeconds = 0, TweenCallback callback = {}) override {
        GoTo(true, delaySeconds, std::move(callback));
    }
    void SetBeginStateImmediately() override {
        factor = 0;
        Sample(0, true);
    }
    void SetEndStateImmediately() override {
        factor = 1;
        Sample(1, true);
    }
    // For calls by name.
    void SetBeginStateDefault() { SetBeginState(); }
    void SetEndStateDefault() { SetEndState(); }

    void AddOnFinishedDelegate(TweenCallback callback) override;
    void RemoveOnFinishedDelegate(const TweenCallback& callback) override;
    void SetOnFinishedDelegate(TweenCallback callback) override;
    // Called when the factor passes the time on its way up, but not when a frame ends exactly there. A key is used
    // once.
    void AddTimedCallback(const std::string& key, float time, TweenCallback callback);
    void RemoveTimedCallback(const std::string& key);
    void ClearAllTimedCallbacks() { timedCallbacks.clear(); }
    void SetTimedCallback(float time, TweenCallback callback);

    // Calls back after so many seconds of the game, unless it is reset or started anew before.
    void RunWaitTimer(float seconds, Action callback);
    void ResetWaitTimer() { StopRoutine(std::exchange(waitTimer, {})); }

    std::string TargetName() const override { return Owner().Name(); }
    // False, with a line in the log, when there is nothing that could change.
    bool Sample(float value, bool isFinished);

protected:
    // What the tween changes on its object; throws when it isn't there.
    template <class T> T& Changed() const {
        if (auto found = GetComponent<T>()) return *found;
        throw InvalidOperationError("there is no " + TypeOf<T>().Name() + " to change.");
    }
    void OnAwake() override;
    void OnEnable() override;
    void Update() override;
    virtual void TweenUpdateRuntime(float progress, bool isFinished) = 0;

private:
    struct TimedCallback {
        std::string key;
        float time;
        TweenCallback callback;
    };
    float AmountPerDelta();
    static Routine WaitAndDo(float seconds, Action callback);
    void GoTo(bool forward, float delaySeconds, TweenCallback callback);

    bool shouldSetBeginStateAtStart = false;
    float cachedDuration = -1, cachedScaleDuration = -1, amountPerDelta = 1;
    float factor = 0, startTime = 0, delay = 0;
    bool started = false, isReversed = false;
    bool isPlayed = false; // by somebody, maybe before it woke; a copy plays on
    std::vector<TweenCallback> onFinished;
    std::vector<TimedCallback> timedCallbacks;
    RoutineHandle waitTimer;
    DESCRIBE(Tweener, IgnoreTimeScale, method, style, animationCurve, useCurve, ignoreTimeScale, duration,
        scaleDuration, steeperCurves, invokeWhenFinished, shouldSetBeginStateAtStart,
        notUsedForScreenAnimatingCondition, factor, startTime, delay, started, isReversed, isPlayed)
    static void DescribeAttributes(Type& type);
};

}
