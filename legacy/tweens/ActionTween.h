#pragma once

#include <limits>
#include <memory>
#include <unordered_map>
#include <vector>

#include "legacy/Legacy.h"

// Small tweens that are put together: one after another, side by side, again and again, each eased in its own way. Run
// them on an object with RunTween.
namespace HalvexTween {

using namespace Engine;

enum class TimeMode { Default, ScaledTime, UnscaledTime };

// What a tween acts on.
class ITarget : public Engine::Interface {
public:
    virtual Transform& Place() = 0;
    virtual Color GetColor() = 0;
    virtual void SetColor(Color value) = 0;
    bool Visible() { return Place().Owner().IsActive(); }
    void SetVisible(bool value) { Place().Owner().SetActive(value); }

    // A tween runs on one target at a time; once it has ended it may run again.
    void RunTween(std::shared_ptr<class BaseTween> tween, TimeMode timeMode = TimeMode::Default);
    void StopTween(const std::shared_ptr<BaseTween>& tween);
    // Stops the first one with this tag.
    void StopTween(int tag);
    void StopAllTweens();
};

class BaseTween {
public:
    int Tag = std::numeric_limits<int>::max();

    virtual ~BaseTween() = default;
    virtual bool Done() const { return true; }
    // At its end it runs backwards from what it had reached, which is where the target is now.
    virtual void Start(Ref<ITarget> newTarget, [[maybe_unused]] bool isAtEnd = false) {
        target = newTarget;
        runs++;
    }
    virtual void Stop() {
        target = {};
        runs++;
    }
    virtual void Step(float seconds) = 0;
    // The progress goes from 0 to 1; an ease may lead it beyond.
    virtual void Update(float progress) = 0;
    // Empty while the tween doesn't run.
    Ref<ITarget> Target() const { return target; }

protected:
    // Lets another tween act. False when somebody has ended this one meanwhile, or started it anew.
    bool Lead(BaseTween& other, float progress) {
        int run = runs;
        other.Update(progress);
        return run == runs;
    }
    Ref<ITarget> target;
    int runs = 0; // one more at each start and end
};
using TweenPointer = std::shared_ptr<BaseTween>;

// A tween that takes some time, at least the smallest there is.
class TweenFiniteTime : public BaseTween {
public:
    explicit TweenFiniteTime(float duration) : duration(duration) {}
    float Duration() const { return duration; }

protected:
    float duration;
};
using FiniteTween = std::shared_ptr<TweenFiniteTime>;

// Sees progress 0 in its first step, whatever time that took, and 1 in its last.
class TweenInterval : public TweenFiniteTime {
public:
    explicit TweenInterval(float duration)
        : TweenFiniteTime(duration > 0 ? duration : std::numeric_limits<float>::denorm_min()) {}
    bool Done() const override { return duration <= elapsed; }
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override {
        BaseTween::Start(newTarget, isAtEnd);
        isFirstTick = true;
        elapsed = 0;
    }
    void Step(float seconds) override;
    float Elapsed() const { return elapsed; }

private:
    float elapsed = 0;
    bool isFirstTick = true;
};
using IntervalTween = std::shared_ptr<TweenInterval>;

// Acts once whenever it is started, however often it is updated then.
class TweenInstant : public TweenFiniteTime {
public:
    TweenInstant() : TweenFiniteTime(0) {}
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override {
        BaseTween::Start(newTarget, isAtEnd);
        hasActed = false;
    }
    void Step(float) override { Update(1); }
    void Update(float) override {
        if (!std::exchange(hasActed, true)) Act();
    }

protected:
    virtual void Act() = 0;

private:
    bool hasActed = false;
};

class Delay : public TweenInterval {
public:
    using TweenInterval::TweenInterval;
    void Update(float) override {}
};

// Runs tweens one after another.
class Sequence : public TweenInterval {
public:
    explicit Sequence(std::vector<FiniteTween> tweens);
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override;
    void Stop() override;
    void Update(float progress) override;

private:
    // Brings the running tween to its end, or back to its start, and goes on with the next one. False when that has
    // ended all.
    bool GoOn(int direction);
    std::vector<FiniteTween> tweens;
    int current = 0;
};

// Runs tweens side by side.
class Union : public TweenInterval {
public:
    explicit Union(std::vector<FiniteTween> tweens);
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override;
    void Stop() override;
    void Update(float progress) override;

private:
    std::vector<FiniteTween> tweens;
};

// Runs a tween several times.
class Repeat : public TweenInterval {
public:
    // Throws ArgumentError when `times` isn't above 0.
    Repeat(FiniteTween tween, int times);
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override;
    void Stop() override;
    void Update(float progress) override;

private:
    FiniteTween tween;
    int times, current = 0;
};

// Runs a tween again and again until it is stopped.
class RepeatForever : public BaseTween {
public:
    explicit RepeatForever(IntervalTween tween) : tween(std::move(tween)) {}
    bool Done() const override { return false; }
    void Start(Ref<ITarget> newTarget, bool isAtEnd = false) override {
        BaseTween::Start(newTarget, isAtEnd);
        tween->Start(newTarget, isAtEnd);
    }
    void Stop() override {
        BaseTween::Stop();
        tween->Stop();
    }
    void Step(float seconds) override;
    void Update(float) override {}

private:
    IntervalTween tween;
};

// Steps all running tweens once a frame.
class TweenManager {
public:
    bool IgnoreTimeScaleByDefault = false;

    static TweenManager& Instance();
    void AddTween(Ref<ITarget> target, TweenPointer tween, TimeMode timeMode = TimeMode::Default);
    void RemoveTween(Ref<ITarget> target, const TweenPointer& tween);
    // Stops the first one with this tag.
    void RemoveTween(Ref<ITarget> target, int tag);
    void RemoveTarget(Ref<ITarget> target);
    void Update();

private:
    TweenManager();
    struct Entry {
        Ref<ITarget> target;
        TweenPointer tween;
        bool isUnscaled, isRemoved = false;
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;
    static void Stop(Entry& entry);
    template <class Condition> void RemoveFirst(Ref<ITarget> target, Condition condition);
    // All tweens in the order in which they are stepped. Those that are removed leave it when the next step is over.
    Entries entries;
    std::unordered_map<std::int32_t, Entries> entriesOfTarget;
    bool isUpdating = false;
};

}
