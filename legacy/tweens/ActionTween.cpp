#include "legacy/tweens/ActionTween.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"

namespace HalvexTween {

void ITarget::RunTween(TweenPointer tween, TimeMode timeMode) {
    TweenManager::Instance().AddTween(this, std::move(tween), timeMode);
}
void ITarget::StopTween(const TweenPointer& tween) { TweenManager::Instance().RemoveTween(this, tween); }
void ITarget::StopTween(int tag) { TweenManager::Instance().RemoveTween(this, tag); }
void ITarget::StopAllTweens() { TweenManager::Instance().RemoveTarget(this); }

void TweenInterval::Step(float seconds) {
    elapsed = std::exchange(isFirstTick, false) ? 0 : elapsed + seconds;
    Update(duration > 0 ? std::min(1.0f, elapsed / duration) : 1);
}

// How much of a tween is over. One without a length is over as soon as it has begun, wherever an ease may lead it.
static float PartOver(float passed, float length) {
    if (length > 1e-6f) return passed / length;
    return passed > 0 || length <= 0 ? 1 : 0;
}

Sequence::Sequence(std::vector<FiniteTween> list) : TweenInterval(0), tweens(std::move(list)) {
    if (tweens.empty()) throw ArgumentError("A sequence needs at least one tween.", "tweens");
    duration = 0;
    for (const auto& tween : tweens) duration += tween->Duration();
}

void Sequence::Start(Ref<ITarget> newTarget, bool isAtEnd) {
    TweenInterval::Start(newTarget);
    current = isAtEnd ? static_cast<int>(tweens.size()) - 1 : 0;
    tweens[current]->Start(newTarget, isAtEnd);
}

void Sequence::Stop() {
    TweenInterval::Stop();
    tweens[current]->Stop();
}

bool Sequence::GoOn(int direction) {
    if (!Lead(*tweens[current], direction > 0 ? 1 : 0)) return false;
    tweens[current]->Stop();
    current += direction;
    tweens[current]->Start(target, direction < 0);
    return true;
}

void Sequence::Update(float progress) {
    int last = static_cast<int>(tweens.size()) - 1, found = 0;
    float start = 0, end = duration > 0 ? tweens[0]->Duration() / duration : 1;
    while (found < last && (progress >= 1 || end < progress)) {
        start = end;
        found++;
        if (duration > 0) end += tweens[found]->Duration() / duration;
    }
    if (found == last) end = 1;
    while (current != found)
        if (!GoOn(current < found ? 1 : -1)) return;
    tweens[current]->Update(PartOver(progress - start, end - start));
}

Union::Union(std::vector<FiniteTween> list) : TweenInterval(0), tweens(std::move(list)) {
    duration = 0;
    for (const auto& tween : tweens) duration = std::max(duration, tween->Duration());
}

void Union::Start(Ref<ITarget> newTarget, bool isAtEnd) {
    TweenInterval::Start(newTarget);
    for (const auto& tween : tweens) tween->Start(newTarget, isAtEnd);
}

void Union::Stop() {
    for (const auto& tween : tweens) tween->Stop();
    TweenInterval::Stop();
}

void Union::Update(float progress) {
    for (const auto& tween : tweens) {
        bool isShorter = tween->Duration() < duration;
        if (!Lead(*tween, isShorter ? std::min(1.0f, PartOver(progress * duration, tween->Duration())) : progress))
            return;
    }
}

Repeat::Repeat(FiniteTween repeated, int times)
    : TweenInterval(repeated->Duration()), tween(std::move(repeated)), times(times) {
    if (times <= 0)
        throw ArgumentError("The value of argument 'times' must be greater than zero. Perhaps you have wanted to use "
                            "TweenRepeatForever?",
            "times");
    duration *= float(times);
}

void Repeat::Start(Ref<ITarget> newTarget, bool isAtEnd) {
    TweenInterval::Start(newTarget);
    tween->Start(newTarget, isAtEnd);
    current = isAtEnd ? times - 1 : 0;
}

void Repeat::Stop() {
    TweenInterval::Stop();
    tween->Stop();
}

void Repeat::Update(float progress) {
    int wanted = std::clamp(int(progress * float(times)), 0, times - 1);
    while (current != wanted) {
        bool isForward = current < wanted;
        if (!Lead(*tween, isForward ? 1 : 0)) return;
        tween->Stop();
        tween->Start(target, !isForward);
        current += isForward ? 1 : -1;
    }
    tween->Update(progress == 0 || progress == 1 ? progress : progress * float(times) - float(current));
}

void RepeatForever::Step(float seconds) {
    int run = runs;
    tween->Step(seconds);
    if (run != runs || !tween->Done()) return;
    float overrun = tween->Elapsed() - tween->Duration();
    tween->Stop();
    tween->Start(target);
    // The time beyond the end belongs to the next round.
    tween->Step(0);
    if (run == runs) tween->Step(overrun);
}

TweenManager::TweenManager() {
    Scene::OnTweens += Bind(this, &TweenManager::Update);
    // A game that rests would miss the first steps after a delay.
    Scene::OnAskedForNext += [this](float& seconds) {
        if (!entries.empty()) seconds = 0;
    };
}

TweenManager& TweenManager::Instance() {
    static TweenManager manager;
    return manager;
}

void TweenManager::AddTween(Ref<ITarget> target, TweenPointer tween, TimeMode timeMode) {
    bool isUnscaled = timeMode == TimeMode::Default ? IgnoreTimeScaleByDefault : timeMode == TimeMode::UnscaledTime;
    entries.push_back(std::make_shared<Entry>(Entry{target, tween, isUnscaled}));
    entriesOfTarget[target.InstanceId()].push_back(entries.back());
    tween->Start(target);
}

template <class Condition> void TweenManager::RemoveFirst(Ref<ITarget> target, Condition condition) {
    auto own = entriesOfTarget.find(target.InstanceId());
    if (own == entriesOfTarget.end()) return;
    auto found = std::find_if(own->second.begin(), own->second.end(), condition);
    if (found == own->second.end()) return;
    std::shared_ptr<Entry> entry = *found;
    own->second.erase(found);
    if (own->second.empty()) entriesOfTarget.erase(own);
    Stop(*entry);
}

// One that fails to stop stops alone.
void TweenManager::Stop(Entry& entry) {
    entry.isRemoved = true;
    Log::Guard([&] { entry.tween->Stop(); }, "Tween");
}

void TweenManager::RemoveTween(Ref<ITarget> target, const TweenPointer& tween) {
    RemoveFirst(target, [&](const auto& entry) { return entry->tween == tween; });
}
void TweenManager::RemoveTween(Ref<ITarget> target, int tag) {
    RemoveFirst(target, [&](const auto& entry) { return entry->tween->Tag == tag; });
}
void TweenManager::RemoveTarget(Ref<ITarget> target) {
    auto own = entriesOfTarget.extract(target.InstanceId());
    if (own.empty()) return;
    for (const auto& entry : own.mapped()) entry->isRemoved = true;
    for (const auto& entry : own.mapped()) Stop(*entry);
}

void TweenManager::Update() {
    if (std::exchange(isUpdating, true)) return;
    // What else a target does may rest on the tween that has failed, and waits for the next frame.
    std::vector<Ref<ITarget>> waiting;
    // Those that are added meanwhile are stepped too.
    for (std::size_t i = 0; i < entries.size(); i++) {
        std::shared_ptr<Entry> entry = entries[i];
        if (entry->isRemoved || std::find(waiting.begin(), waiting.end(), entry->target) != waiting.end()) continue;
        bool isOver = !entry->target;
        try {
            if (!isOver) {
                entry->tween->Step(entry->isUnscaled ? Time::UnscaledDelta() : Time::Delta());
                isOver = entry->tween->Done();
            }
        } catch (...) {
            Log::Exception(std::current_exception(), "Tween");
            waiting.push_back(entry->target);
            isOver = true;
        }
        if (isOver) RemoveFirst(entry->target, [&](const auto& each) { return each == entry; });
    }
    isUpdating = false;
    std::erase_if(entries, [](const auto& entry) { return entry->isRemoved; });
}

}
