#pragma once

#include "framework/general/abstraction/AbTests.h"
#include "game/player/statistics/CommonStatistics.h"
#include "services/ads/crosspromo/CrossPromoAbTestData.h"
#include "services/ads/manager/AdvertisingManager.h"
#include "services/ads/mediation/ZkMoPubSettings.h"

namespace Game {

// What the advertising services ask about the player.
class AdvertisingNecessaryGameData : public Modules::General::Abstraction::IAdvertisingNecessaryInfo {
public:
    bool IsPersonalDataDeleted() const override;
    int CurrentPlayerLevel() const override; // pictures ever opened
    // Called once the services have started.
    void InitListeners();

private:
    Engine::Listening listening;
};

// Tells the services what this game wants of them, and starts them.
class ServiceInitialization {
public:
    // The callback comes when all have started; never when one has failed.
    void Initialize(std::function<void()> onServicesInitialized);

private:
    // The values that the server may set. Everybody reads the same records.
    std::shared_ptr<CrossPromo::CrossPromoAbTestData> crossPromoAbTestData =
        std::make_shared<CrossPromo::CrossPromoAbTestData>();
    std::shared_ptr<Modules::Advertising::DefaultAdvertisingTestData> advertisingAbTestData =
        std::make_shared<Modules::Advertising::DefaultAdvertisingTestData>();
    std::shared_ptr<Modules::MoPub::MoPubAbTestKeysData> mopubAbTestData =
        std::make_shared<Modules::MoPub::MoPubAbTestKeysData>();
    std::shared_ptr<InGameAbTestData> inGameAbTestData = std::make_shared<InGameAbTestData>();
    std::shared_ptr<Modules::General::Abstraction::RemoteAvailabilityAbTestData> remoteAvailabilityAbTestData =
        std::make_shared<Modules::General::Abstraction::RemoteAvailabilityAbTestData>();
};

}
