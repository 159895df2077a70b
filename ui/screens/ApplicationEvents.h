#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"

namespace Game {

// What happens to the whole application, for everybody who isn't above the one that starts it and raises these.
struct ApplicationEvents : Engine::EventOwner<ApplicationEvents> {
    // The application went to the background, came back, or has just started; the time says how long it had been in the
    // state before. Going to the background may be told on the phone's own thread, which then has the game to itself.
    static inline Engine::EventOf<ApplicationEvents, bool /*isEnteredBackground*/, bool /*isStartApplication*/,
        Engine::TimeSpan>
        OnApplicationSuspend;
    static inline Engine::EventOf<ApplicationEvents> OnApplicationStarted; // once
    static inline Engine::EventOf<ApplicationEvents, bool> OnApplicationPaused, OnApplicationFocused;
    static inline Engine::EventOf<ApplicationEvents> OnApplicationUnload, OnApplicationVersionChanged,
        OnApplicationMemoryWarning, OnEscapeButtonClicked;
};

}
