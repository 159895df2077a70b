#pragma once

#include "engine/core/Event.h"

namespace Modules::General {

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
