#include "engine/device/Reachability.h"

#include <atomic>
#include <fstream>
#include <sstream>
#include <string>

namespace Engine::Reachability {

struct Raiser : EventRaiser<Raiser> {};

static std::atomic<int> pretended = -1;

// A route to everywhere has a destination of no length.
static bool HasRoute() {
    std::ifstream routes("/proc/net/route"), newRoutes("/proc/net/ipv6_route");
    std::string line, device, destination, length;
    while (std::getline(routes, line))
        if (std::istringstream parts(line); parts >> device >> destination && destination == "00000000") return true;
    while (std::getline(newRoutes, line)) {
        std::istringstream parts(line);
        parts >> destination >> length;
        // The last word; the loopback device stands for "nowhere".
        while (parts >> device) {}
        if (length == "00" && device != "lo") return true;
    }
    return false;
}

NetworkKind Current() {
    if (int kind = pretended; kind >= 0) return static_cast<NetworkKind>(kind);
    return HasRoute() ? NetworkKind::LocalNetwork : NetworkKind::None;
}

void Pretend(std::optional<NetworkKind> kind) {
    pretended = kind ? static_cast<int>(*kind) : -1;
    Raiser::Raise(OnPretended);
}

}
