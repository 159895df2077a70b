#pragma once

#include "engine/core/Event.h"

namespace Modules::General {

class ZkApplicationStateRegister {
    static void Connect();

public:
    // True when the program has gone to the background, false when it is back. True comes from the phone's thread while
    // the main thread waits between two frames, and what listeners save is saved before the program can be stopped.
    // They must not wait for the main thread.
    static inline Engine::EventOf<ZkApplicationStateRegister, bool> OnApplicationEnteredBackground{&Connect};
};

}
