#include "platform/device/ReachabilityHandler.h"

#include "platform/device/Reachability.h"

namespace Modules::Networking {

ReachabilityHandler& ReachabilityHandler::Instance() {
    // Never destroyed: the phone may report until the very end.
    static auto& instance = *new ReachabilityHandler;
    return instance;
}

ReachabilityHandler::ReachabilityHandler() {
    ReachabilityAndroid source([this](NetworkStatus status) { SetNetworkStatus(status); });
    networkStatus = source.GetNetworkStatus();
}

void ReachabilityHandler::SetNetworkStatus(NetworkStatus status) {
    if (networkStatus.exchange(status) != status) NetworkReachabilityStatusChanged(status);
}

}
