#include "services/ads/crosspromo/AdData.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "phone/Java.h"

namespace CrossPromo {

namespace {

struct ArtItemModel {
    std::string ContentType, LandscapeContentName, LandscapeUrl, PortraitContentName, PortraitUrl, Text;
    DESCRIBE(ArtItemModel, (), ContentType, LandscapeContentName, LandscapeUrl, PortraitContentName, PortraitUrl, Text)
};
DESCRIBED(ArtItemModel)

// What its arts say is still to come.
struct PromotionModel : AdData {
    std::optional<std::vector<ArtItemModel>> Arts;
    DESCRIBE(PromotionModel, (), Engine::Named(appId, "AppBundleId"), Engine::Named(appName, "AppName"),
        Engine::Named(deepLink, "AppDeepLink"), Engine::Named(storeId, "StoreId"),
        Engine::Named(storeUrl, "AppStoreUrl"), Engine::Named(priority, "Priority"),
        Engine::Named(campainId, "CampainId"), Engine::Named(campaignName, "CampaignName"),
        Engine::Named(promotionId, "PromotionId"), Engine::Named(promotionName, "PromotionName"),
        Engine::Named(clickLookbackPeriod, "AfClickLookback"),
        Engine::Named(viewthroughLookbackPeriod, "AfViewthroughLookback"), Engine::Named(mediaSource, "MediaSource"),
        Engine::Named(currentAppId, "CurrentAppId"), Arts)
};
DESCRIBED(PromotionModel)

struct AdSourcesConfigurationModel {
    std::vector<PromotionModel> xPromo_Inter, xPromo_Window;
    DESCRIBE(AdSourcesConfigurationModel, (), xPromo_Inter, xPromo_Window)
};
DESCRIBED(AdSourcesConfigurationModel)

// A promotion in the older text that is for trying advertisements out.
struct TestAdData : AdData {
    std::string adUrl; // the small window's film
    DESCRIBE(TestAdData, (), Engine::Named(appId, "AppId"), Engine::Named(appName, "AppName"),
        Engine::Named(appDescription, "AppDescription"), Engine::Named(storeId, "StoreId"),
        Engine::Named(storeUrl, "StoreUrl"), Engine::Named(adUrl, "AdUrl"),
        Engine::Named(videoPortraitUrl, "VideoPortraitUrl"), Engine::Named(videoLandscapeUrl, "VideoLandscapeUrl"),
        Engine::Named(bannerPortraitUrl, "BannerPortraitUrl"), Engine::Named(bannerLandscapeUrl, "BannerLandscapeUrl"),
        Engine::Named(playableAdPortraitUrl, "PlayableAdPortraitUrl"),
        Engine::Named(playableAdLandscapeUrl, "PlayableAdLandscapeUrl"), Engine::Named(campaignName, "CampaignName"),
        Engine::Named(campainId, "CampainId"), Engine::Named(promotionId, "PromotionId"),
        Engine::Named(promotionName, "PromotionName"), Engine::Named(clickLookbackPeriod, "ClickLookbackPeriod"),
        Engine::Named(viewthroughLookbackPeriod, "ViewthroughLookbackPeriod"),
        Engine::Named(mediaSource, "MediaSource"), Engine::Named(portraitContentName, "PortraitContentName"),
        Engine::Named(landscapeContentName, "LandscapeContentName"), Engine::Named(currentAppId, "CurrentAppId"))
};
DESCRIBED(TestAdData)

const ArtItemModel* FindArt(const PromotionModel& promotion, const char* contentType) {
    auto found = std::find_if(promotion.Arts->begin(), promotion.Arts->end(),
        [&](const auto& art) { return art.ContentType == contentType; });
    return found == promotion.Arts->end() ? nullptr : &*found;
}

// Empty when the promotion has no art that this kind of advertisement can show.
std::shared_ptr<AdData> MakeAdData(const PromotionModel& promotion, AdType type) {
    if (!promotion.Arts)
        throw Engine::InvalidDataError("The promotion " + promotion.promotionId + " has no list of arts.");
    if (promotion.Arts->empty()) return nullptr;
    bool isInterstitial = type == AdType::Interstitial;
    const ArtItemModel* video = FindArt(promotion, "VIDEO");
    const ArtItemModel* image = isInterstitial ? FindArt(promotion, "IMAGE") : nullptr;
    const ArtItemModel* playable = isInterstitial ? FindArt(promotion, "PLAYABLE") : nullptr;
    // The small window looks at the first art only.
    if (!isInterstitial && video != &promotion.Arts->front()) return nullptr;
    if (!video && !image && !playable) return nullptr;

    auto data = std::make_shared<AdData>(promotion);
    if (video) {
        data->appDescription = video->Text;
        data->videoPortraitUrl = video->PortraitUrl;
        data->videoLandscapeUrl = video->LandscapeUrl;
        data->portraitContentName = video->PortraitContentName;
        data->landscapeContentName = video->LandscapeContentName;
    }
    if (image) {
        data->bannerPortraitUrl = image->PortraitUrl;
        data->bannerLandscapeUrl = image->LandscapeUrl;
    }
    if (playable) {
        data->playableAdPortraitUrl = playable->PortraitUrl;
        data->playableAdLandscapeUrl = playable->LandscapeUrl;
    }
    return data;
}

AdDataList MakeList(const std::vector<PromotionModel>& models, AdType type) {
    AdDataList list;
    for (const PromotionModel& model : models)
        if (auto data = MakeAdData(model, type)) list.push_back(data);
    std::stable_sort(list.begin(), list.end(), [](const auto& a, const auto& b) { return a->priority < b->priority; });
    return list;
}

}

AdSourcesConfiguration::AdSourcesConfiguration(const std::string& reply) {
    Engine::JsonNode node = Engine::JsonNode::Parse(reply);
    if (!node.IsObject()) throw Engine::InvalidDataError("The list of promotions is no object.");
    AdSourcesConfigurationModel model;
    Engine::Json::Fill(model, node);
    promotions[0] = MakeList(model.xPromo_Inter, AdType::Interstitial);
    promotions[1] = MakeList(model.xPromo_Window, AdType::InGameVideo);
}

AdSourcesTestConfiguration::AdSourcesTestConfiguration(const std::string& text) {
    const Engine::JsonNode node = Engine::JsonNode::Parse(text);
    const Engine::JsonNode* adSources = node.Find("adSources");
    if (!adSources) throw Engine::KeyNotFoundError("The text has no \"adSources\".");
    auto take = [&](AdType type, const char* name) {
        const Engine::JsonNode* source = adSources->Find(name);
        const Engine::JsonNode* items = source ? source->FindDeep("items") : nullptr;
        if (!items) return; // it is switched off
        for (TestAdData& item : Engine::Json::FromNode<std::vector<TestAdData>>(*items)) {
            item.deepLink = item.appId;
            if (type == AdType::InGameVideo) item.videoPortraitUrl = item.videoLandscapeUrl = item.adUrl;
            promotions[static_cast<int>(type)].push_back(std::make_shared<AdData>(std::move(item)));
        }
    };
    take(AdType::Interstitial, "interstitial");
    take(AdType::InGameVideo, "inGameVideo");
}

std::vector<AdType> AdSourcesConfiguration::AffectedAdTypes() const {
    std::vector<AdType> types;
    for (AdType type : {AdType::Interstitial, AdType::InGameVideo})
        if (!Promotions(type).empty()) types.push_back(type);
    return types;
}

std::shared_ptr<const AdData> AdImpressionWaterfall::GetNextItem() {
    for (int skipped = 0; skipped < Count(); skipped++) {
        currentIndex = (currentIndex + 1) % Count();
        const auto& item = queue[currentIndex];
        if (item->deepLink.empty() || !CrossPromoUtils::IsApplicationInstalled(item->deepLink)) return item;
    }
    currentIndex = -1;
    return nullptr;
}

void AdImpressionWaterfall::RefreshQueue(const AdImpressionWaterfall& other) {
    queue = other.queue;
    currentIndex = queue.empty() ? -1 : currentIndex % Count();
}

bool CrossPromoUtils::IsApplicationInstalled(const std::string& identifier) {
    if (identifier.empty()) throw Engine::ArgumentNullError("identifier");
    static const Phone::JavaClass utils("com.quorvane.crosspromo.CrossPromoUtils");
    return utils.CallStatic<bool>("isApplicationInstalled", {identifier});
}

}
