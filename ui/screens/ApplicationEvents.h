#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"

namespace Game {

// What happens to the whole application, for everybody who isn't above the one that starts it. The ApplicationManager
// raises these.
struct ApplicationEvents {
    // The application went to the background, came back, or has just started; the time says how long it had been in the
    // state before. Going to the background may be told on the phone's own thread, which then has the game to itself.
    static inline Engine::Event<bool /*isEnteredBackground*/, bool /*isStartApplication*/, Engine::TimeSpan>
        OnApplicationSuspend;
    static inline Engine::Event<> OnApplicationStarted; // once
    static inline Engine::Event<bool> OnApplicationPaused, OnApplicationFocused;
    static inline Engine::Event<> OnApplicationUnload, OnApplicationVersionChanged, OnApplicationMemoryWarning,
        OnEscapeButtonClicked;
};

}
