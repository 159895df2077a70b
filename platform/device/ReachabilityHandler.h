#pragma once

#include <atomic>

#include "engine/core/Event.h"

namespace Modules::Networking {

enum class NetworkStatus { NotReachable, ReachableViaWwan, ReachableViaWiFi };

// What is known about the device's way to the internet.
class ReachabilityHandler {
public:
    // Made when first asked for, by the main thread.
    static ReachabilityHandler& Instance();

    // On the phone's thread.
    Engine::Event<NetworkStatus> NetworkReachabilityStatusChanged;
    NetworkStatus GetNetworkStatus() const { return networkStatus; }
    void SetNetworkStatus(NetworkStatus status);

private:
    ReachabilityHandler();
    std::atomic<NetworkStatus> networkStatus = NetworkStatus::NotReachable;
};

}
