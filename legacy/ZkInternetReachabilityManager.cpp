#include "legacy/ZkInternetReachabilityManager.h"

#include "engine/core/Time.h"

namespace Modules::Legacy {

DESCRIBED(ZkInternetReachabilityManager)

void ZkInternetReachabilityManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    internetReachability = Reachability::Current();
    OnInternetReachabilityChanged(internetReachability);
}

void ZkInternetReachabilityManager::SetInternetReachability(NetworkKind value) {
    if (std::exchange(internetReachability, value) != value) OnInternetReachabilityChanged(value);
}

void ZkInternetReachabilityManager::Update() {
    currentReachablilityCheckDuration += Time::UnscaledDelta();
    if (currentReachablilityCheckDuration < secondsForCheckReachability) return;
    currentReachablilityCheckDuration = 0;
    SetInternetReachability(Reachability::Current());
}

}
