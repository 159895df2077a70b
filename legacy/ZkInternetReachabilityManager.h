#pragma once

#include "engine/device/Reachability.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Looks every few seconds whether there is a way to the internet.
class ZkInternetReachabilityManager : public General::SingletonBehaviour<ZkInternetReachabilityManager> {
public:
    static inline EventOf<ZkInternetReachabilityManager, NetworkKind> OnInternetReachabilityChanged;
    void SetInternetReachability(NetworkKind value);

protected:
    void OnAwake() override;
    void Update() override;

private:
    float secondsForCheckReachability = 3, currentReachablilityCheckDuration = 0;
    NetworkKind internetReachability = NetworkKind::None;
    DESCRIBE(ZkInternetReachabilityManager, Engine::Component, secondsForCheckReachability)
};

}
