#pragma once

#include <string>

#include "engine/device/Reachability.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Names for leaderboards and achievements, made from the application's own. Its parts: of "a.b.c.d" the company is
// "a.b" and the app "c.d"; both are empty when there are fewer than three.
namespace BundlePrefix {

std::string BundleID();
std::string BundleCompanyID();
std::string BundleAppID();
std::string PrefixBundleID();
std::string PrefixLeaderboardID();
std::string PrefixAchievementID();
// The company and the app of any identifier.
std::pair<std::string, std::string> Parts(const std::string& identifier);

}

// Looks every few seconds whether there is a way to the internet.
class ZkInternetReachabilityManager : public General::SingletonBehaviour<ZkInternetReachabilityManager> {
public:
    static inline Event<NetworkKind> OnInternetReachabilityChanged;
    void SetInternetReachability(NetworkKind value);

protected:
    void OnAwake() override;
    void Update() override;

private:
    float secondsForCheckReachability = 3, currentReachablilityCheckDuration = 0;
    NetworkKind internetReachability = NetworkKind::None;
    DESCRIBE(ZkInternetReachabilityManager, Engine::Component, secondsForCheckReachability)
};

// Gives a template a name that stays when it is moved.
class NestedPrefab : public Component {
public:
    const std::string& PrefabGuid() const { return prefabGuid; }
    void GenerateNewGUID();

private:
    std::string prefabGuid;
    DESCRIBE(NestedPrefab, Component, prefabGuid)
};

}
