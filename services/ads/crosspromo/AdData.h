#pragma once

#include <memory>
#include <vector>

#include "framework/general/abstraction/Advertising.h"

namespace CrossPromo {

ENUMERATION(AdType, Interstitial, InGameVideo)

// What the server has said about one promoted game.
struct AdData : Modules::General::Abstraction::ICrossPromoAdData {
    int priority = 0;
    std::string appId, appName, appDescription, storeId, storeUrl, deepLink, videoPortraitUrl, videoLandscapeUrl,
        bannerPortraitUrl, bannerLandscapeUrl, playableAdPortraitUrl, playableAdLandscapeUrl, campaignName, campainId,
        promotionId, promotionName, clickLookbackPeriod, viewthroughLookbackPeriod, mediaSource, portraitContentName,
        landscapeContentName, currentAppId;

    std::string AppId() const override { return appId; }
    std::string AppName() const override { return appName; }
    std::string StoreId() const override { return storeId; }
    std::string StoreUrl() const override { return storeUrl; }
    std::string DeepLink() const override { return deepLink; }
    std::string VideoPortraitUrl() const override { return videoPortraitUrl; }
    std::string VideoLandscapeUrl() const override { return videoLandscapeUrl; }
    std::string CampaignName() const override { return campaignName; }
    std::string CampainId() const override { return campainId; }
    std::string ClickLookbackPeriod() const override { return clickLookbackPeriod; }
    std::string ViewthroughLookbackPeriod() const override { return viewthroughLookbackPeriod; }
    std::string MediaSource() const override { return mediaSource; }
    std::string PortraitContentName() const override { return portraitContentName; }
    std::string PromotionId() const override { return promotionId; }
    std::string PromotionName() const override { return promotionName; }
    std::string LandscapeContentName() const override { return landscapeContentName; }
    std::string CurrentAppId() const override { return currentAppId; }
};
using AdDataList = std::vector<std::shared_ptr<const AdData>>;

// Hands out promotions in turn, the most important first, and passes over games that the device has already.
class AdImpressionWaterfall {
public:
    AdImpressionWaterfall() = default;
    explicit AdImpressionWaterfall(AdDataList queue) : queue(std::move(queue)) {}
    int Count() const { return static_cast<int>(queue.size()); }
    // Empty, with the next turn starting at the first, when every game is installed.
    std::shared_ptr<const AdData> GetNextItem();
    // Takes another list and goes on from the same place.
    void RefreshQueue(const AdImpressionWaterfall& other);

private:
    AdDataList queue;
    int currentIndex = -1;
};

// The server's answer: promotions for every kind of advertisement, sorted.
class AdSourcesConfiguration {
public:
    // Throws an error for a text that is no such answer, and for promotions without their list of arts.
    explicit AdSourcesConfiguration(const std::string& reply);
    std::vector<AdType> AffectedAdTypes() const;
    const AdDataList& Promotions(AdType type) const { return promotions[static_cast<int>(type)]; }

protected:
    AdSourcesConfiguration() = default;
    AdDataList promotions[2];
};

// The same from an older text, {"adSources": {"interstitial": {"waterfall": {"items": […]}}, "inGameVideo": …}}, for
// trying advertisements out. The promotions come in the text's own order.
class AdSourcesTestConfiguration : public AdSourcesConfiguration {
public:
    // Throws KeyNotFoundError for a text without "adSources".
    explicit AdSourcesTestConfiguration(const std::string& text);
};

namespace CrossPromoUtils {
// Whether the app that a deep link leads to is on the device. Throws ArgumentNullError for an empty link.
bool IsApplicationInstalled(const std::string& identifier);
}

}
