/*
 * Declares the service that puts the phone's mediation behind the general advertising interface.
 * It can be set up from the game's asset, with or without test keys, or from settings of its own.
 */
#pragma once

#include "services/ads/mediation/ZkMoPubManager.h"

namespace Modules::MoPub {

// The advertisements of the mediated networks, which the phone's plug-in loads and shows.
class MoPubAdvertisingServiceImplementor : public General::Abstraction::IAdvertisingService {
public:
    explicit MoPubAdvertisingServiceImplementor(std::shared_ptr<const MoPubAbTestKeysData> remoteKeys = {});
    // With these settings in place of the game's asset.
    explicit MoPubAdvertisingServiceImplementor(MoPubSettings settings);

    bool IsSupportedByCurrentPlatform() const override { return true; }
    std::string ServiceName() const override { return "mopub"; }
    std::vector<std::shared_ptr<General::Abstraction::IEventAds>> SupportedAdsModules() const override {
        return modules;
    }
    // Initialize raises its result before it returns, so nobody has to wait for a later answer.
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    // Must come before Initialize unless the settings let the plug-in show its consent dialog.
    void SetUserConsent(bool isGiven) override { ZkMoPubManager::SetUserConsent(isGiven); }
    void Initialize() override;

private:
    void AddModules(const std::vector<ModuleInfo>& infos);
    bool Start();

    // Filled only by the constructor that takes settings. Start and the choice of configuration
    // depend on whether it holds a value.
    std::optional<MoPubSettings> settings;
    std::shared_ptr<const MoPubAbTestKeysData> remoteKeys;
    std::vector<std::shared_ptr<General::Abstraction::IEventAds>> modules;
    DESCRIBE(MoPubAdvertisingServiceImplementor, ())
};

}
