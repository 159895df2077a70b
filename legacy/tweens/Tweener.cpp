#include "legacy/tweens/Tweener.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "framework/general/scheduling/Scheduler.h"
#include "legacy/CallByName.h"

namespace Modules::Legacy {

DESCRIBED(InvokeData)
DESCRIBED(IgnoreTimeScale)
DESCRIBED(Tweener)

float ApplyMethod(float progress, Method method, bool isSteep) {
    float t = Clamp01(progress);
    switch (method) {
    case Method::Linear: return t;
    case Method::EaseIn: t = 1 - std::sin((1 - t) * Pi / 2); return isSteep ? t * t : t;
    case Method::EaseOut: t = std::sin(t * Pi / 2); return isSteep ? 1 - (1 - t) * (1 - t) : t;
    case Method::EaseInOut: break;
    }
    t -= std::sin(2 * Pi * t) / (2 * Pi);
    if (!isSteep) return t;
    float away = 2 * t - 1, rest = 1 - std::abs(away);
    return 0.5f + std::copysign(0.5f, away) * (1 - rest * rest);
}

Curve DefaultCurve() { return Curve({{0, 0, 0, 1}, {1, 1, 1, 0}}); }

bool InvokeData::Call(float delay) {
    if (script && !method.empty()) {
        auto calls = MethodsByName(script->Owner(), method, script.Get());
        if (calls.empty()) return true;
        if (delay > 0)
            General::Scheduler::Instance()->CallMethodWithDelay(script, calls[0], delay);
        else
            calls[0]();
        return true;
    }
    if (toDo) {
        toDo();
        return true;
    }
    if (isTrigger) Reset();
    return false;
}

void InvokeData::Reset() {
    script = {};
    toDo = {};
    method.clear();
}

void IgnoreTimeScale::OnEnable() {
    timeStarted = true;
    lastRealTime = Time::Realtime();
}

float IgnoreTimeScale::UpdateRealDeltaTime() {
    realTime = Time::Realtime();
    float passed = std::max(0.0f, realTime - std::exchange(lastRealTime, realTime));
    if (!std::exchange(timeStarted, true)) return 0;
    float sum = actual + passed, whole = std::trunc(sum * 100000) * 0.00001f;
    actual = sum - whole;
    return std::min(whole, 1.0f);
}

void Tweener::DescribeAttributes(Type& type) {
    type.AddMethod("SetBeginStateDefault", &Tweener::SetBeginStateDefault);
    type.AddMethod("SetEndStateDefault", &Tweener::SetEndStateDefault);
    type.AddMethod("Reverse", &Tweener::Reverse);
}

void Tweener::OnAwake() {
    // Where it stands, if somebody has set it before.
    if (shouldSetBeginStateAtStart) Sample(factor, true);
    if (!isPlayed) SetEnabled(false);
}

void Tweener::OnEnable() {
    IgnoreTimeScale::OnEnable();
    // A game that rests would miss the first steps.
    Listen(Scene::OnAskedForNext, [](float& seconds) { seconds = 0; });
}

void Tweener::Play(bool forward) {
    isReversed = !forward;
    isPlayed = true;
    SetEnabled(true);
}

void Tweener::ResetTween(bool isFinished) {
    factor = isReversed ? 1 : 0;
    Sample(factor, isFinished);
}

void Tweener::GoTo(bool forward, float delaySeconds, TweenCallback callback) {
    if (Owner().IsActiveInHierarchy()) {
        SetDelay(delaySeconds);
        SetOnFinishedDelegate(std::move(callback));
        return Play(forward);
    }
    forward ? SetEndStateImmediately() : SetBeginStateImmediately();
    SetEnabled(false);
    if (callback) callback(*this);
}

Routine Tweener::WaitAndDo(float seconds, Action callback) {
    if (seconds > 0) co_await Seconds(seconds);
    if (callback) callback();
}
void Tweener::RunWaitTimer(float seconds, Action callback) {
    ResetWaitTimer();
    RoutineHandle started = StartRoutine(WaitAndDo(seconds, std::move(callback)));
    // Without a wait it has called back already, and that may have set the next one.
    if (!waitTimer) waitTimer = started;
}

void Tweener::AddOnFinishedDelegate(TweenCallback callback) {
    if (callback) onFinished.push_back(std::move(callback));
}
void Tweener::RemoveOnFinishedDelegate(const TweenCallback& callback) {
    if (auto found = std::find(onFinished.begin(), onFinished.end(), callback); found != onFinished.end())
        onFinished.erase(found);
}
void Tweener::SetOnFinishedDelegate(TweenCallback callback) {
    onFinished.clear();
    AddOnFinishedDelegate(std::move(callback));
}

void Tweener::AddTimedCallback(const std::string& key, float time, TweenCallback callback) {
    bool isKnown =
        std::any_of(timedCallbacks.begin(), timedCallbacks.end(), [&](const auto& each) { return each.key == key; });
    if (!key.empty() && callback && !isKnown) timedCallbacks.push_back({key, time, std::move(callback)});
}
void Tweener::RemoveTimedCallback(const std::string& key) {
    std::erase_if(timedCallbacks, [&](const auto& each) { return each.key == key; });
}
void Tweener::SetTimedCallback(float time, TweenCallback callback) {
    if (callback)
        AddTimedCallback("oldVersionDefaultKey", time, std::move(callback));
    else
        RemoveTimedCallback("oldVersionDefaultKey");
}

float Tweener::AmountPerDelta() {
    if (duration != cachedDuration || scaleDuration != cachedScaleDuration) {
        cachedDuration = duration;
        cachedScaleDuration = scaleDuration;
        amountPerDelta = duration * scaleDuration > 0 ? 1 / (duration * scaleDuration) : 10000;
    }
    // Only a tween that goes to and fro knows a way back.
    float amount = style == Style::PingPong ? amountPerDelta : std::abs(amountPerDelta);
    return isReversed ? -amount : amount;
}

void Tweener::Update() {
    float now = ignoreTimeScale ? Time::UnscaledNow() : Time::Now();
    if (!std::exchange(started, true)) startTime = now + delay;
    if (now < startTime) return;
    float old = factor;
    factor += (ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta()) * AmountPerDelta();
    for (const auto& timed : std::vector(timedCallbacks))
        if (old < timed.time && timed.time < factor) timed.callback(*this);

    bool isOutside = factor < 0 || factor > 1, isFinished = isOutside && style == Style::Once;
    if (isFinished) factor = Clamp01(factor);
    if (style == Style::Loop && isOutside) factor -= std::floor(factor);
    if (style == Style::PingPong && isOutside) {
        float beyond = std::abs(factor) - std::floor(std::abs(factor));
        factor = factor > 1 ? 1 - beyond : beyond;
        amountPerDelta = -amountPerDelta;
    }
    // Without anything to change it has come to its end, and whoever waits for that goes on.
    if (!Sample(factor, isFinished)) {
        factor = isReversed ? 0 : 1;
        isFinished = true;
    }
    if (!isFinished) return;
    SetEnabled(false);
    for (const auto& callback : std::vector(onFinished)) callback(*this);
    invokeWhenFinished.Call();
}

bool Tweener::Sample(float value, bool isFinished) {
    float progress = ApplyMethod(value, method, steeperCurves);
    if (useCurve) progress = animationCurve.Evaluate(progress);
    return Log::Guard([&] { TweenUpdateRuntime(progress, isFinished); }, Name());
}

}
