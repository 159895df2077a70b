#pragma once

#include <optional>

#include "engine/core/Event.h"

namespace Engine {

enum class NetworkKind { None = 0, Carrier = 1, LocalNetwork = 2 };

// Whether the device has a way to the internet. One answer for the game, the phone and web requests.
namespace Reachability {

NetworkKind Current();
// Tests and the driver take the network away, or give the device's own back with an empty value.
void Pretend(std::optional<NetworkKind> kind);
inline EventOf<struct Raiser> OnPretended;

}

}
