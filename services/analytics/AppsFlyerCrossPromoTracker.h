#pragma once

#include "framework/general/abstraction/Advertising.h"
#include "framework/general/device/IAdvertisingIdentifier.h"

namespace Modules::Analytics {

// Credits this game for the players that it sends to the maker's other games.
class AppsFlyerCrossPromoTracker : public General::Abstraction::ICrossPromoTracker {
public:
    using AdData = General::Abstraction::ICrossPromoAdData;
    std::string CampaignName() const override;
    void Initialize() override;
    void TrackImpression(const AdData& data, const std::string& placement, const std::string& version) override;
    // Opens the game's page in the store, else the one on the web. When neither opens, the click counts for nothing.
    void TrackClickAndOpenStore(const AdData& data, const std::string& placement, const std::string& version) override;
    // An empty `isWatched` is left out of what is sent.
    void TrackAdShow(const std::string& eventName, const std::string& status, const AdData& data,
        const std::string& isWatched) override;

private:
    void WithIdentifier(General::IAdvertisingIdentifier::Callback callback);
    std::shared_ptr<General::IAdvertisingIdentifier> advertisingIdentifierService;
    Engine::Listening listening;
};

}
