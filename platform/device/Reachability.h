#pragma once

#include <atomic>
#include <functional>

#include "engine/core/Cancellation.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/device/Reachability.h"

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

// A source of the network's status. It tells every change to the setter; the source made last wins.
class Reachability {
public:
    using Setter = std::function<void(NetworkStatus)>;
    virtual ~Reachability() = default;
    virtual NetworkStatus GetNetworkStatus() = 0;

protected:
    explicit Reachability(Setter setter) { networkStatusSetter = std::move(setter); }
    static inline Setter networkStatusSetter;
};

// The phone tells changes by itself, from a thread of its own.
class ReachabilityAndroid : public Reachability {
public:
    explicit ReachabilityAndroid(Setter setter);
    NetworkStatus GetNetworkStatus() override;

private:
    static void NetworkReachabilityChanged(int status);
};

class ReachabilityEditor;

// Looks at the engine's answer from time to time, on the main thread, as long as it lives.
class ReachabilityEditorHandler {
public:
    static constexpr float NetworkReachabilityCheckFrequency = 1;
    ~ReachabilityEditorHandler() { StopChecking(); }

    void Initialize(ReachabilityEditor& editor);
    Engine::NetworkKind ApplicationNetworkReachability() const { return applicationNetworkReachability; }
    void SetApplicationNetworkReachability(Engine::NetworkKind value);
    void StopChecking() { cancellationTokenSource.Cancel(); }

private:
    Engine::Task<> CheckNetworkReachability(Engine::CancellationToken token, float frequency);

    Engine::NetworkKind applicationNetworkReachability{};
    Engine::CancellationSource cancellationTokenSource;
    ReachabilityEditor* reachability = nullptr;
};

// For the game's makers, where there is no phone.
class ReachabilityEditor : public Reachability {
public:
    explicit ReachabilityEditor(Setter setter) : Reachability(std::move(setter)) { handler.Initialize(*this); }
    NetworkStatus GetNetworkStatus() override { return NetworkStatusByType(Engine::Reachability::Current()); }
    void InternetReachabilityChanged(Engine::NetworkKind kind) { networkStatusSetter(NetworkStatusByType(kind)); }

private:
    static NetworkStatus NetworkStatusByType(Engine::NetworkKind kind) { return static_cast<NetworkStatus>(kind); }
    ReachabilityEditorHandler handler;
};

}
