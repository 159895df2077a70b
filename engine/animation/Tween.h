#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/animation/Curve.h"
#include "engine/core/Callback.h"
#include "engine/core/Math.h"

namespace Engine {

ENUMERATION(Ease, Smooth, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InCubic, OutCubic, InOutCubic, InOutExpo,
    OutBack)
float Evaluate(Ease ease, float t);

class Transform;
struct TweenState;

// A change that runs over the next frames: of one value, or a sequence of others. It starts by itself. This is a handle
// on it; copies are the same tween, and an empty or finished one answers quietly.
class Tween {
public:
    Tween() = default;

    // Goes from where the value is when the tween itself starts to its end; `apply` gets what lies between, as far as
    // the curve swings.
    template <class Value>
    static Tween To(std::function<Value()> read, std::function<void(Value)> write, Value end, float seconds) {
        auto start = std::make_shared<Value>();
        return Make([=] { *start = read(); }, [=](float t) { write(*start + (end - *start) * t); }, seconds);
    }
    // The commonest changes, whose target is what they change: the opacity of anything that has one, and the place or
    // the size of an object in its parent.
    template <class Faded> static Tween Fade(Ref<Faded> target, float alpha, float seconds) {
        return To<float>([target = Weak(target)] { return target->Alpha(); },
            [target = Weak(target)](float value) { target->SetAlpha(value); }, alpha, seconds)
            .SetTarget(target);
    }
    static Tween Move(Ref<Transform> target, Vector3 position, float seconds);
    static Tween Scale(Ref<Transform> target, Vector3 scale, float seconds);
    // Reports the eased progress itself.
    static Tween Progress(std::function<void(float)> apply, float seconds) {
        return Make(nullptr, std::move(apply), seconds);
    }
    static Tween Make(std::function<void()> begin, std::function<void(float)> apply, float seconds);

    Tween SetDelay(float seconds) const;
    Tween SetEase(Ease ease) const;
    Tween SetEase(Curve curve) const;
    Tween SetId(std::string id) const;
    // When the target is destroyed the tween ends without a word. It doesn't keep an asset alive.
    Tween SetTarget(Ref<Object> target) const;
    Tween SetUnscaled(bool value = true) const;
    // Starts again from the first value; -1 is endless.
    Tween SetLoops(int count) const;
    // Jumps to the end value at once and comes back to the present one.
    Tween From() const;

    // There is one callback: the last one given.
    Tween OnComplete(Action callback) const;

    // False once it has finished or was killed.
    bool IsAlive() const;
    // With `complete` it first jumps to its end and runs all remaining callbacks in their order, inside this call. An
    // endless one just stops.
    void Kill(bool complete = false) const;
    void Complete() const { Kill(true); }

    static void KillId(const std::string& id, bool complete = false);
    static void KillTarget(const Object* target, bool complete = false);
    static int CountAlive();

protected:
    friend class Sequence;
    explicit Tween(std::shared_ptr<TweenState> state) : state(std::move(state)) {}
    std::shared_ptr<TweenState> state;

private:
    template <class Value> Tween Set(Value TweenState::*member, std::type_identity_t<Value> value) const;
};

// Tweens, pauses and callbacks one after another or side by side. Missing tweens are skipped.
class Sequence : public Tween {
public:
    Sequence();
    Sequence& Append(const Tween& tween);
    // Beside the one appended last.
    Sequence& Join(const Tween& tween);
    Sequence& Insert(float atSeconds, const Tween& tween);
    Sequence& AppendInterval(float seconds);
    Sequence& AppendCallback(Action callback);
    Sequence& InsertCallback(float atSeconds, Action callback);
};

}
