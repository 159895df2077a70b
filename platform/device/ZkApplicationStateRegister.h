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

// Tells that the device is short of memory.
class ZkMemoryWarningManager {
public:
    using Callback = Engine::Action;
    static void RegisterMemoryWarning(const Callback& callback) { OnMemoryWarning += callback; }
    static void UnregisterMemoryWarning(const Callback& callback) { OnMemoryWarning -= callback; }
    // For the host to tell it, on any thread.
    static void MemoryWarningCallback() { OnMemoryWarning(); }

private:
    static inline Engine::EventOf<ZkMemoryWarningManager> OnMemoryWarning;
};

}
