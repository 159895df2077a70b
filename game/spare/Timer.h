#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Game {

// Counts up to a maximum time while its owner ticks it. Times are seconds. Whoever it calls may change it in every way,
// and let go of it.
class Timer : public Engine::Object {
public:
    using Action = Engine::Callback<void(Timer&)>;

    Engine::EventOf<Timer, Timer&> OnFinished;
    Engine::EventOf<Timer, Timer&, float> OnUpdate;

    // Empty, with an error in the log, for a negative time.
    static std::unique_ptr<Timer> Create(float maxTime, bool isLoop = false, bool shouldEraseCallback = false);

    float MaxTime() const { return maxTime; }
    void SetMaxTime(float value) { maxTime = std::max(value, 0.0f); }
    bool IsLoop() const { return isLoop; }
    void SetLoop(bool value) { isLoop = value; }
    float LeftTime() const { return static_cast<float>(maxTime - currentTimer); }
    float CurrentTime() const { return static_cast<float>(currentTimer); }
    // The part of the run that has passed, from 0 to 1.
    virtual float CurrentT() const;
    virtual float LoopCurrentT() const;
    bool IsStarted() const { return isStarted; }
    bool IsPaused() const { return isPaused; }
    bool IsFinished() const { return isFinished; }
    int LoopCount() const { return loopCount; }

    // Nothing happens while it runs. Without a callback the one of an earlier start stays.
    virtual void Start(Action onFinished = {});
    virtual void Pause();
    virtual void Resume();
    // Ends the run without calling anybody.
    virtual void Stop();
    virtual void ResetTimer() { currentTimer = 0; }
    virtual void Restart();

    // The tick that runs once and reports its end on the first tick after the time has passed.
    virtual void Update(float elapsed);
    // The tick that goes on for ever and reports every full run to OnFinished only. After a long tick it rounds to
    // whole runs.
    virtual void LoopUpdate(float elapsed);

    // Something that happens at a time of each run. Names are unique; wrong times are ignored.
    void AddEvent(const std::string& name, float time, Action action);
    void SetEventTime(const std::string& name, float time);
    void SetEventAction(const std::string& name, Action action);
    void RemoveEvent(const std::string& name);

    // "01:02:03".
    static std::string GetTimeHHMMSS(float seconds);

private:
    struct TimerEvent {
        std::string name;
        float time;
        Action action;
        bool isTriggered = false;
    };
    explicit Timer(float maxTime, bool isLoop, bool shouldEraseCallback)
        : maxTime(maxTime), isLoop(isLoop), shouldEraseCallback(shouldEraseCallback) {}
    bool IsRunning() const { return isStarted && !isPaused && !isFinished; }
    // Answers later whether this run still goes on, whatever those who were called have done. A pause begins with the
    // next tick.
    auto WatchRun() {
        return [self = Engine::Ref(this), run = runs] { return self && self->runs == run && self->isStarted; };
    }
    TimerEvent* Find(const std::string& name);
    void ClearTriggers();
    // False when one of the actions has ended the timer or started it anew: then nobody else is called.
    bool Fire(float untilTime, bool isMarked);

    float maxTime;
    double currentTimer = 0; // hours, in steps of a frame
    bool isStarted = false, isPaused = false, isFinished = true, isLoop, shouldEraseCallback;
    std::vector<std::shared_ptr<TimerEvent>> timerEvents;
    int loopCount = 0, runs = 0;
    Action onFinishedCallback;
};

}
