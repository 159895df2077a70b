#pragma once

#include "engine/core/Event.h"

namespace Modules::General {

class ZkApplicationStateRegister {
public:
    // Its first listener connects the event to the phone.
    class BackgroundEvent : public Engine::EventOf<ZkApplicationStateRegister, bool> {
    public:
        void operator+=(const Listener& listener);
    };
    // True when the program has gone to the background, false when it is back. True comes from the phone's thread while
    // the main thread waits between two frames, and what listeners save is saved before the program can be stopped.
    // They must not wait for the main thread.
    static inline BackgroundEvent OnApplicationEnteredBackground;

private:
    static void ApplicationChangedState(bool isVisible) { OnApplicationEnteredBackground(!isVisible); }
};

}
