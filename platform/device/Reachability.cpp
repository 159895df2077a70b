#include "platform/device/Reachability.h"

#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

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

using Network = General::ZkAndroidJavaSingletone<ReachabilityAndroid>;

ReachabilityAndroid::ReachabilityAndroid(Setter setter) : Reachability(std::move(setter)) {
    Network::RegisterClassName("ZkNetworkReachability");
    Network::CallStatic(
        "ZkNetworkReachabilityInit", General::ZkAndroidJavaCallback::ProxyCallback(&NetworkReachabilityChanged, -1));
}

NetworkStatus ReachabilityAndroid::GetNetworkStatus() {
    return static_cast<NetworkStatus>(Network::CallStatic<int>("ZkNetworkReachabilityNetworkStatus"));
}
void ReachabilityAndroid::NetworkReachabilityChanged(int status) {
    networkStatusSetter(static_cast<NetworkStatus>(status));
}

void ReachabilityEditorHandler::Initialize(ReachabilityEditor& editor) {
    StopChecking();
    cancellationTokenSource = {};
    reachability = &editor;
    applicationNetworkReachability = Engine::Reachability::Current();
    CheckNetworkReachability(cancellationTokenSource.Token(), NetworkReachabilityCheckFrequency).Forget();
}

void ReachabilityEditorHandler::SetApplicationNetworkReachability(Engine::NetworkKind value) {
    if (std::exchange(applicationNetworkReachability, value) != value) reachability->InternetReachabilityChanged(value);
}

Engine::Task<> ReachabilityEditorHandler::CheckNetworkReachability(Engine::CancellationToken token, float frequency) {
    auto pause = std::chrono::milliseconds(static_cast<int>(frequency * 1000));
    while (!token.IsCancelled()) {
        SetApplicationNetworkReachability(Engine::Reachability::Current());
        co_await Engine::Delay(pause, token);
    }
}

}
