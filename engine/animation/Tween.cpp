/*
 * Changes values over time, alone or in sequences. A Tween is a handle on a shared TweenState,
 * which enters the running list as it is made. The scene calls UpdateAll twice a frame: the first
 * pass moves tweens on by the frame's time, the late one begins those made since and removes what
 * is over. GoTo takes a moment counted from the tween's own start, so a sequence can move its
 * children by the same path; they are marked isChild, and the list leaves them to it.
 */
#include "engine/animation/Tween.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Engine {

// Asks the easing functions for a change from 0 to 1 within a time of 1, so t is the progress.
// OutQuad, and Smooth with it, gives 0.75 at 0.5; OutBack swings past 1 before it settles.
float Evaluate(Ease ease, float t) {
    using namespace ::Ease;
    switch (ease) {
    case Engine::Ease::Linear: return t;
    case Engine::Ease::InSine: return Sine::EaseIn(t, 0, 1, 1);
    case Engine::Ease::OutSine: return Sine::EaseOut(t, 0, 1, 1);
    case Engine::Ease::InOutSine: return Sine::EaseInOut(t, 0, 1, 1);
    case Engine::Ease::InQuad: return Quad::EaseIn(t, 0, 1, 1);
    case Engine::Ease::Smooth:
    case Engine::Ease::OutQuad: return Quad::EaseOut(t, 0, 1, 1);
    case Engine::Ease::InCubic: return Cubic::EaseIn(t, 0, 1, 1);
    case Engine::Ease::OutCubic: return Cubic::EaseOut(t, 0, 1, 1);
    case Engine::Ease::InOutCubic: return Cubic::EaseInOut(t, 0, 1, 1);
    case Engine::Ease::InOutExpo: return Expo::EaseInOut(t, 0, 1, 1);
    case Engine::Ease::OutBack: return Back::EaseOut(t, 0, 1, 1, 1.70158f);
    }
    return t;
}

struct TweenState {
    struct Entry {
        // Seconds from the start of a run, the sequence's own delay not counted.
        double at;
        std::shared_ptr<TweenState> tween; // or a callback
        Action callback;
        bool isDone = false;
    };

    std::function<void()> begin;
    std::function<void(float)> apply;
    std::vector<Entry> entries; // of a sequence, by time
    double delay = 0, elapsed = 0;
    double duration = 0; // of a sequence: at least
    // Where Join puts its tween.
    double lastAppended = 0;
    // Loops below 0 are endless; loopsDone counts the runs before the present one.
    int loops = 1, loopsDone = 0;
    Ease ease = Ease::Smooth;
    // Goes before ease when it is set.
    std::optional<Curve> curve;
    std::string id;
    Weak<Object> target;
    bool isUnscaled = false, isChild = false;
    // isUpdated says that a pass has moved it once, which keeps the late pass off it.
    bool hasBegun = false, isDone = false, isKilled = false, isUpdated = false;
    // isMoving holds while GoTo is at work; mustComplete is a Kill with completion that came
    // meanwhile.
    bool isSequence = false, isMoving = false, mustComplete = false;
    Action onComplete;

    // One run. What is in a sequence may have been given another delay since.
    double Length() const {
        double length = duration;
        for (const Entry& entry : entries)
            if (entry.tween) length = std::max(length, entry.at + entry.tween->Total());
        return length;
    }
    // A delay of 1 and three runs of 2 seconds make 7. The delay comes once, not before each run.
    double Total() const { return delay + (loops < 0 ? std::numeric_limits<double>::infinity() : Length() * loops); }
    bool IsEndless() const { return std::isinf(Total()); }

    static void Call(const Action& action) {
        // The result is dropped: a failing callback doesn't kill the tween, as a failing begin or
        // apply does.
        if (action) Log::Guard(action, "tween");
    }

    // A tween that was never given a target hasn't lost one.
    bool HasLostTarget() const { return !target.IsEmpty() && !target; }

    void Show(double time) {
        // Without a duration it shows the end value straight away.
        float t = duration > 0 ? static_cast<float>(std::min(time / duration, 1.0)) : 1;
        if (apply && !Log::Guard([&] { apply(curve ? curve->Evaluate(t) : Evaluate(ease, t)); }, "tween"))
            isKilled = true;
    }

    // Goes to a moment counted from the tween's own start, delay included, and calls everything that happens on the
    // way.
    void GoTo(double time) {
        // A callback may lead back here; the inner call does nothing, so entries aren't played
        // twice at once.
        if (std::exchange(isMoving, true)) return;
        Move(time);
        // Somebody called on the way asked for the end.
        if (mustComplete) {
            Move(Total());
            isKilled = true;
        }
        isMoving = mustComplete = false;
    }

    void Move(double time) {
        if (isDone || isKilled) return;
        if (HasLostTarget()) {
            isKilled = true;
            return;
        }
        elapsed = time;
        if (time < delay) return;
        // Runs after the delay, so the start value is the one found then. Later runs keep it,
        // since Rewind and Reset leave hasBegun alone.
        if (!std::exchange(hasBegun, true) && begin && !Log::Guard(begin, "tween")) isKilled = true;
        double inside = time - delay, length = Length();
        // Each turn plays one run. With runs of 2 seconds, three loops and a time of 5, it shows
        // the end twice and then stands at 1 in the third. A long step thus skips no run.
        while (!isKilled) {
            // An endless child makes the length infinite, and 0 times infinity would be no number.
            double local = loopsDone > 0 ? inside - loopsDone * length : inside;
            bool ends = local >= length - 1e-7;
            if (isSequence)
                PlayEntries(ends ? length : local);
            else
                Show(ends ? length : local);
            if (!ends || isKilled || Length() > length) break; // its last callback may have added more
            bool isLast = loops >= 0 && loopsDone + 1 >= loops;
            if (isLast) {
                // Set before the callback, in which the tween already counts as finished and Kill
                // does nothing.
                isDone = true;
                Call(onComplete);
                return;
            }
            if (length <= 0) break; // an endless loop of nothing waits for the next frame
            loopsDone++;
            Rewind();
        }
    }

    // How long it needs no frame, since it changes nothing and calls nobody before.
    double SecondsToNext() const {
        if (isDone || isKilled || HasLostTarget()) return std::numeric_limits<double>::infinity();
        if (elapsed < delay) return delay - elapsed;
        // Past its delay a plain tween changes with each frame.
        if (!isSequence) return 0;
        double length = Length(), local = elapsed - delay - (loopsDone > 0 ? loopsDone * length : 0),
               seconds = length - local;
        // The nearest thing decides: at 1 second, a callback at 3 gives 2. A child under way
        // answers for itself.
        for (const Entry& entry : entries)
            if (!entry.isDone)
                seconds = std::min(seconds,
                    entry.at > local  ? entry.at - local
                        : entry.tween ? entry.tween->SecondsToNext()
                                      : 0);
        return seconds;
    }

    void Rewind() {
        for (Entry& entry : entries) {
            entry.isDone = false;
            if (entry.tween) entry.tween->Reset();
        }
    }

    void Reset() {
        elapsed = 0;
        loopsDone = 0;
        // A child killed in one run of its sequence plays again in the next.
        isDone = isKilled = false;
        Rewind();
    }

    // It is over for good, and lets go of all that its functions held.
    void Release() {
        // Functions may hold a handle on this very tween; unless they are dropped, the two would
        // keep each other alive.
        for (const Entry& entry : std::exchange(entries, {}))
            if (entry.tween) entry.tween->Release();
        begin = nullptr;
        apply = nullptr;
        onComplete = {};
    }

    // Every start and end on the way gets its turn in the order of time, however long the step.
    void PlayEntries(double until) {
        // A tween at 1 that lasts 2 and a callback at 4, played until 5, give the moments 1, 3, 4,
        // 4 and 5. Repeats do no harm, as the time stands still between them.
        std::vector<double> moments{until};
        for (const Entry& entry : entries) {
            if (entry.isDone) continue;
            double end = entry.at + (entry.tween ? entry.tween->Total() : 0);
            if (entry.at < until) moments.push_back(entry.at);
            if (end < until) moments.push_back(end);
        }
        std::sort(moments.begin(), moments.end());
        for (double moment : moments) {
            // Goes by index and asks for the size anew, since a callback may insert entries, which
            // would break iterators.
            for (std::size_t i = 0; i < entries.size(); i++) {
                if (isKilled) return;
                if (entries[i].isDone || entries[i].at > moment + 1e-9) continue;
                if (auto child = entries[i].tween) {
                    child->GoTo(moment - entries[i].at);
                    entries[i].isDone = child->isDone || child->isKilled;
                } else {
                    // Marked first and called as a copy, because the entry can move in memory
                    // while the callback runs.
                    entries[i].isDone = true;
                    Call(Action(entries[i].callback));
                }
            }
        }
    }
};

namespace {

// Never destroyed, so it can still be used while other static objects go.
std::vector<std::shared_ptr<TweenState>>& Running() {
    static auto& running = *new std::vector<std::shared_ptr<TweenState>>;
    return running;
}

void UpdateAll(bool late) {
    auto& running = Running();
    // Tweens that begin now get their first step before drawing.
    for (std::size_t i = 0, count = running.size(); i < count; i++) {
        // The copy keeps the tween alive and valid if a callback starts others and the list grows.
        // Those lie beyond count and wait for a later pass.
        auto tween = running[i];
        if (tween->isChild || tween->isDone || tween->isKilled) continue;
        if (late && tween->isUpdated) continue;
        tween->isUpdated = true;
        // A step of 0 is enough to read the start value and show it.
        double step = late ? 0 : tween->isUnscaled ? Time::UnscaledDelta() : Time::Delta();
        tween->GoTo(tween->elapsed + step);
    }
    if (!late) return;
    std::vector<std::shared_ptr<TweenState>> ended;
    std::erase_if(running, [&](const auto& tween) {
        bool isOver = tween->isKilled || tween->isChild || tween->isDone;
        if (isOver && !tween->isChild) ended.push_back(tween);
        return isOver;
    });
    // Waits until the list is in order, as letting go of functions can run destructors that reach
    // it.
    for (const auto& tween : ended) tween->Release();
}

// Until a tween changes something or calls somebody, the game may rest.
void TellNext(float& seconds) {
    for (const auto& tween : Running()) {
        // At a scale of 0 scaled tweens stand still, and the division below would fail.
        if (tween->isChild || (!tween->isUnscaled && Time::Scale() <= 0)) continue;
        // 3 seconds of game time at a scale of 2 are 1.5 real ones.
        double next = tween->SecondsToNext() / (tween->isUnscaled ? 1 : Time::Scale());
        seconds = static_cast<float>(std::min<double>(seconds, next));
    }
}

struct Hook {
    Hook() {
        Scene::OnTweens += [] { UpdateAll(false); };
        Scene::OnLateTweens += [] { UpdateAll(true); };
        Scene::OnAskedForNext += &TellNext;
    }
};

void Start(const std::shared_ptr<TweenState>& state) {
    // Made with the first tween, so the scene's events are joined just once.
    static Hook hook;
    Running().push_back(state);
}

}

Tween Tween::Make(std::function<void()> begin, std::function<void(float)> apply, float seconds) {
    auto state = std::make_shared<TweenState>();
    state->begin = std::move(begin);
    state->apply = std::move(apply);
    // Negative times count as 0: the tween ends with its first step after the delay.
    state->duration = std::max(seconds, 0.0f);
    Start(state);
    return Tween(std::move(state));
}

// SetTarget matters here: the target is checked before either function runs, so they don't touch a
// destroyed transform.
Tween Tween::Move(Ref<Transform> target, Vector3 position, float seconds) {
    return To<Vector3>([target] { return target->LocalPosition(); },
        [target](Vector3 value) { target->SetLocalPosition(value); }, position, seconds)
        .SetTarget(target);
}
Tween Tween::Scale(Ref<Transform> target, Vector3 scale, float seconds) {
    return To<Vector3>([target] { return target->LocalScale(); },
        [target](Vector3 value) { target->SetLocalScale(value); }, scale, seconds)
        .SetTarget(target);
}

// Value is deduced from the member alone, so a float may go into a double or nullopt into the
// curve. Empty and finished handles change nothing.
template <class Value> Tween Tween::Set(Value TweenState::*member, std::type_identity_t<Value> value) const {
    if (IsAlive()) state.get()->*member = std::move(value);
    return *this;
}

Tween Tween::SetDelay(float seconds) const { return Set(&TweenState::delay, std::max(seconds, 0.0f)); }
// Drops the curve, which would otherwise still win.
Tween Tween::SetEase(Ease ease) const { return Set(&TweenState::ease, ease).Set(&TweenState::curve, std::nullopt); }
Tween Tween::SetEase(Curve curve) const { return Set(&TweenState::curve, std::move(curve)); }
Tween Tween::SetId(std::string id) const { return Set(&TweenState::id, std::move(id)); }
Tween Tween::SetTarget(Ref<Object> target) const { return Set(&TweenState::target, target); }
Tween Tween::SetUnscaled(bool value) const { return Set(&TweenState::isUnscaled, value); }
Tween Tween::SetLoops(int count) const { return Set(&TweenState::loops, count == 0 ? 1 : count); }
Tween Tween::OnComplete(Action callback) const { return Set(&TweenState::onComplete, std::move(callback)); }

// Turns the progress round. From 10 with an end of 4, the value jumps to 4 and comes back to 10;
// at 0.25 it is 5.5. Begin runs now and is marked as done, or it would later read 4 as the start.
// Sequences have no apply and stay as they are.
Tween Tween::From() const {
    if (!IsAlive() || !state->apply || state->HasLostTarget()) return *this;
    if (state->begin) state->begin();
    state->hasBegun = true;
    state->apply(1);
    state->apply = [apply = std::move(state->apply)](float t) { apply(1 - t); };
    return *this;
}

bool Tween::IsAlive() const { return state && !state->isKilled && !state->isDone; }

void Tween::Kill(bool complete) const {
    if (!IsAlive()) return;
    // An endless one stops where it is.
    if (complete && !state->isDone && !state->IsEndless()) {
        // Called from one of its own callbacks: GoTo finishes it once the present move is through.
        if (state->isMoving) return void(state->mustComplete = true);
        state->GoTo(state->Total());
    }
    state->isKilled = true;
}

void Tween::KillId(const std::string& id, bool complete) {
    // Walks a copy, since completing runs callbacks that may start tweens. Children are left to
    // their sequence.
    for (const auto& tween : std::vector(Running()))
        if (!tween->isChild && tween->id == id) Tween(tween).Kill(complete);
}

void Tween::KillTarget(const Object* target, bool complete) {
    for (const auto& tween : std::vector(Running()))
        if (!tween->isChild && target && tween->target.InstanceId() == target->InstanceId())
            Tween(tween).Kill(complete);
}

// A sequence counts as one, whatever it holds.
int Tween::CountAlive() {
    return static_cast<int>(std::count_if(Running().begin(), Running().end(),
        [](const auto& tween) { return !tween->isChild && Tween(tween).IsAlive(); }));
}

// Runs from here on, even while empty. Without a delay it should be filled before the next pass,
// which would find a length of 0 and finish it.
Sequence::Sequence() {
    state = std::make_shared<TweenState>();
    state->isSequence = true;
    Start(state);
}

// A tween belongs to one sequence at most, and not to itself. Entries at the same time keep the
// order in which they were added.
Sequence& Sequence::Insert(float at, const Tween& tween) {
    if (!tween.state || tween.state == state || tween.state->isKilled || tween.state->isChild) return *this;
    tween.state->isChild = true;
    auto& entries = state->entries;
    auto place = std::upper_bound(
        entries.begin(), entries.end(), at, [](double time, const auto& entry) { return time < entry.at; });
    entries.insert(place, {at, tween.state, nullptr});
    return *this;
}

Sequence& Sequence::Append(const Tween& tween) {
    if (!tween.state) return *this;
    // The end of everything so far: after 2 seconds joined by 3, the next starts at 3.
    state->lastAppended = state->Length();
    return Insert(static_cast<float>(state->lastAppended), tween);
}

Sequence& Sequence::Join(const Tween& tween) { return Insert(static_cast<float>(state->lastAppended), tween); }

// The pause is no entry but a longer duration: 3 seconds and a pause of 2 give 5. A Join after it
// starts with the pause.
Sequence& Sequence::AppendInterval(float seconds) {
    state->lastAppended = state->Length();
    state->duration = state->lastAppended + std::max(seconds, 0.0f);
    return *this;
}

// Leaves lastAppended alone, so a later Join still goes beside the last tween or pause.
Sequence& Sequence::AppendCallback(Action callback) {
    return InsertCallback(static_cast<float>(state->Length()), std::move(callback));
}

Sequence& Sequence::InsertCallback(float at, Action callback) {
    auto& entries = state->entries;
    auto place = std::upper_bound(
        entries.begin(), entries.end(), at, [](double time, const auto& entry) { return time < entry.at; });
    entries.insert(place, {at, nullptr, std::move(callback)});
    // Length passes over callbacks; without this, one at 4 in a sequence of 2 seconds would never
    // be reached.
    state->duration = std::max(state->duration, static_cast<double>(at));
    return *this;
}

}
