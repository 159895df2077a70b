#pragma once

#include "services/ads/crosspromo/CrossPromoService.h"

namespace CrossPromo {

// Offers the promotions that fill the screen to the advertising manager.
class CrossPromoAdvertisingServiceImplementor : public Modules::General::Abstraction::IAdvertisingService {
public:
    CrossPromoAdvertisingServiceImplementor(std::shared_ptr<IAdvertisingNecessaryInfo> gameData,
        std::shared_ptr<CrossPromoAbTestData> abTestData, std::shared_ptr<ICrossPromoTracker> tracker);

    bool IsSupportedByCurrentPlatform() const override { return true; }
    std::string ServiceName() const override { return "crosspromo"; }
    std::vector<std::shared_ptr<Modules::General::Abstraction::IEventAds>> SupportedAdsModules() const override {
        return {module};
    }
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    void SetUserConsent(bool) override {}
    void Initialize() override;

private:
    std::shared_ptr<IAdvertisingNecessaryInfo> gameData;
    std::shared_ptr<CrossPromoAbTestData> abTestData;
    std::shared_ptr<ICrossPromoTracker> tracker;
    std::shared_ptr<Modules::General::Abstraction::IEventAds> module;
    DESCRIBE(CrossPromoAdvertisingServiceImplementor, ())
};

}
