#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"

// The engine's own count of what players do. It leaves the device only where somebody listens.
namespace Engine::Analytics {

bool IsEnabled();
void SetEnabled(bool value);

using Parameters = std::map<std::string, std::string>;
// Dropped while switched off.
void SendEvent(const std::string& name, const Parameters& parameters = {});
inline EventOf<struct Raiser, const std::string&, const Parameters&> OnSent;

}
