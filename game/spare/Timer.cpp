#include "game/spare/Timer.h"

#include <cmath>
#include <fmt/format.h>
#include <limits>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Math.h"

namespace Game {

std::unique_ptr<Timer> Timer::Create(float maxTime, bool isLoop, bool shouldEraseCallback) {
    if (maxTime >= 0) return std::unique_ptr<Timer>(new Timer(maxTime, isLoop, shouldEraseCallback));
    Engine::Log::Error("Create Timer ERROR : maxTime < 0!!!");
    return {};
}

float Timer::CurrentT() const { return maxTime > 0 ? Engine::Clamp01(currentTimer / maxTime) : 0; }
float Timer::LoopCurrentT() const {
    return maxTime > 0 ? Engine::Clamp01(std::fmod(currentTimer, maxTime) / maxTime) : 0;
}

void Timer::ClearTriggers() {
    for (const auto& event : timerEvents) event->isTriggered = false;
}

void Timer::Start(Action onFinished) {
    if (isStarted) return;
    Restart();
    if (onFinished) onFinishedCallback = std::move(onFinished);
}

void Timer::Pause() {
    if (isStarted && !isFinished) isPaused = true;
}

void Timer::Resume() {
    if (isStarted && !isFinished) isPaused = false;
}

void Timer::Stop() {
    if (!isStarted || isFinished) return;
    isFinished = true;
    isStarted = isPaused = false;
    currentTimer = 0;
}

void Timer::Restart() {
    isStarted = true;
    isFinished = isPaused = false;
    currentTimer = 0;
    loopCount = 0;
    runs++;
    ClearTriggers();
}

bool Timer::Fire(float untilTime, bool isMarked) {
    auto goesOn = WatchRun();
    // An event that an action takes away isn't there any more, one that it adds waits for the next time.
    for (const auto& each : std::vector<std::weak_ptr<TimerEvent>>(timerEvents.begin(), timerEvents.end())) {
        auto event = each.lock();
        if (!event || event->isTriggered || event->time > untilTime) continue;
        event->isTriggered = isMarked;
        event->action(*this);
        if (!goesOn()) return false;
    }
    return true;
}

void Timer::Update(float elapsed) {
    if (!IsRunning()) return;
    if (maxTime >= currentTimer) {
        auto goesOn = WatchRun();
        currentTimer += elapsed;
        OnUpdate(*this, elapsed);
        if (goesOn()) Fire(currentTimer, true);
        return;
    }
    Engine::Ref self = this;
    isStarted = false;
    isFinished = true;
    OnFinished(*this);
    if (!self) return;
    // The callback may start another run with another callback.
    Action callback = shouldEraseCallback ? std::exchange(onFinishedCallback, {}) : onFinishedCallback;
    if (callback) callback(*this);
    if (self && isLoop) Start();
}

void Timer::LoopUpdate(float elapsed) {
    if (!IsRunning()) return;
    Engine::Ref self = this;
    auto goesOn = WatchRun();
    currentTimer += elapsed;
    if (currentTimer <= maxTime * (loopCount + 1) || maxTime <= 0) {
        OnUpdate(*this, elapsed);
        if (goesOn()) Fire(currentTimer - maxTime * loopCount, true);
        return;
    }
    int passed = static_cast<int>(std::nearbyint(currentTimer / maxTime)) - loopCount;
    loopCount += passed;
    for (int i = 0; i < passed; i++) {
        if (!Fire(std::numeric_limits<float>::max(), false)) break;
        OnFinished(*this);
        if (!goesOn()) break;
    }
    if (self) ClearTriggers();
}

Timer::TimerEvent* Timer::Find(const std::string& name) {
    auto found =
        std::find_if(timerEvents.begin(), timerEvents.end(), [&](const auto& event) { return event->name == name; });
    return found == timerEvents.end() ? nullptr : found->get();
}

void Timer::AddEvent(const std::string& name, float time, Action action) {
    if (!name.empty() && !Find(name) && time >= 0 && time <= maxTime && action)
        timerEvents.push_back(std::make_shared<TimerEvent>(name, time, std::move(action)));
}

void Timer::SetEventTime(const std::string& name, float time) {
    if (auto* event = Find(name); event && time >= 0) event->time = time;
}

void Timer::SetEventAction(const std::string& name, Action action) {
    if (auto* event = Find(name); event && action) event->action = std::move(action);
}

void Timer::RemoveEvent(const std::string& name) {
    std::erase_if(timerEvents, [&](const auto& event) { return event->name == name; });
}

std::string Timer::GetTimeHHMMSS(float seconds) {
    auto part = [](float value) { return static_cast<int>(std::clamp(std::floor(value), 0.0f, 60.0f)); };
    return fmt::format("{:02}:{:02}:{:02}", part(seconds / 3600), part(std::fmod(seconds / 60, 60.0f)),
        part(std::fmod(seconds, 60.0f)));
}

}
