/*
 * Passes events on to the listeners of OnSent while an atomic switch, on at first, allows it.
 */
#include "engine/device/Analytics.h"

namespace Engine::Analytics {

struct Raiser : EventRaiser<Raiser> {};

static std::atomic<bool> isEnabled = true;

bool IsEnabled() { return isEnabled; }
void SetEnabled(bool value) { isEnabled = value; }

void SendEvent(const std::string& name, const Parameters& parameters) {
    if (isEnabled) Raiser::Raise(OnSent, name, parameters);
}

}
