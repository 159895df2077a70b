#include "engine/device/Reachability.h"

#include <atomic>
#include <fstream>
#include <sstream>
#include <string>

namespace Engine::Reachability {

static std::atomic<int> pretended = -1;

NetworkKind Current() {
    if (int kind = pretended; kind >= 0) return static_cast<NetworkKind>(kind);
    // A route to everywhere has the destination 0.
    std::ifstream routes("/proc/net/route");
    for (std::string line; std::getline(routes, line);) {
        std::istringstream parts(line);
        std::string device, destination;
        if (parts >> device >> destination && destination == "00000000") return NetworkKind::LocalNetwork;
    }
    return NetworkKind::None;
}

void Pretend(std::optional<NetworkKind> kind) {
    pretended = kind ? static_cast<int>(*kind) : -1;
    OnPretended();
}

}
