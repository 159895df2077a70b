#pragma once

#include <atomic>

#include "engine/core/Event.h"

namespace Modules::Networking {

enum class NetworkStatus { NotReachable, ReachableViaWwan, ReachableViaWiFi };

// What is known about the device's way to the internet.
class ReachabilityHandler {
public:
    // The main thread must be the first to ask: that makes it.
    static ReachabilityHandler& Instance();

    // Raised on the phone's thread.
    Engine::EventOf<ReachabilityHandler, NetworkStatus> NetworkReachabilityStatusChanged;
    NetworkStatus GetNetworkStatus() const { return networkStatus; }
    void SetNetworkStatus(NetworkStatus status);

private:
    ReachabilityHandler();
    std::atomic<NetworkStatus> networkStatus = NetworkStatus::NotReachable;
};

}
