#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Type.h"
#include "framework/general/abstraction/AbTests.h"
#include "framework/general/start/ServicesInitializer.h"

// How the game and the advertising services speak with one another.
namespace Modules::General::Abstraction {

ENUMERATION(AdModule, None = 0, RewardedVideo = 1, Interstitial = 2, Banner = 4)

ENUMERATION(AdActionResultType, Error, Success, Skip, NoInternet, NotAvailable)

ENUMERATION(RewardedVideoShowingAdsState, None, Rewarded, FreeReward)

// The placements that the framework knows; the game adds its own.
namespace AdPlacementType {
inline constexpr const char *GalleryOpen = "GalleryOpen", *GalleryClose = "GalleryClose",
                            *SettingsOpen = "SettingsOpen", *SettingsClose = "SettingsClose",
                            *Background = "Background", *Inactivity = "Inactivity", *BeforeResult = "BeforeResult",
                            *AfterResult = "AfterResult", *InGameRestart = "InGameRestart",
                            *NineChests = "9ChestInterstitial", *NextLevelSegment = "NextLevelSegment",
                            *DefaultPlacement = "Default",
                            *DefaultPlacementWithoutTimeAndMinLevelLimit = "Default_WithoutTimeAndMinLevelLimit",
                            *DefaultCrossPromoPlacement = "DefaultCrossPromo";
}

// The conditions that the framework knows; placements name them.
namespace AdAvailabilityParameterType {
inline constexpr const char *DefaultParameter = "Default",
                            *DefaultCrossPromoAvailability = "DefaultCrossPromoAvailability",
                            *PersonalDataNotDeleted = "PersonalDataNotDeleted",
                            *MinLevelForBannerShowing = "MinLevelForBannerShowing",
                            *CrossPromoAbTestDataExist = "CrossPromoAbTestDataExist",
                            *UpdateCrossPromoDailyData = "UpdateCrossPromoDailyData",
                            *CrossPromoPresentationOffset = "CrossPromoPresentationOffset",
                            *CrossPromoDailyLimit = "CrossPromoDailyLimit",
                            *DelayBetweenInterstitials = "DelayBetweenInterstitials",
                            *MinLevelForIntestitialShowing = "MinLevelForIntestitialShowing",
                            *GalleryOpenInterstitialAvailable = "GalleryOpenInterstitialAvailable",
                            *GalleryCloseInterstitialAvailable = "GalleryCloseInterstitialAvailable",
                            *SettingsOpenInterstitialAvailable = "SettingsOpenInterstitialAvailable",
                            *SettingsCloseInterstitialAvailable = "SettingsCloseInterstitialAvailable",
                            *AfterBackgroundInterstitialAvailable = "AfterBackgroundInterstitialAvailable",
                            *BeforeResultInterstitialAvailable = "BeforeResultInterstitialAvailable",
                            *AfterResultInterstitialAvailable = "AfterResultInterstitialAvailable",
                            *InGameRestartInterstitialAvailable = "InGameRestartInterstitialAvailable",
                            *NineChestInterstitialAvailable = "NineChestInterstitialAvailable",
                            *InactivityInterstitialAvailable = "InactivityInterstitialAvailable",
                            *DelayBetweenInactivityInterstitials = "DelayBetweenInactivityInterstitials",
                            *InterstitialBetweenLevelSegmentsAvailable = "InterstitialBetweenLevelSegmentsAvailable";
}

using PlacementCheck = std::function<bool(const std::string& placement)>;

// A named condition that advertisements of a module must meet.
struct AdAvailabilityParameter {
    AdModule parameterModule;
    std::string parameterName;
    PlacementCheck availabilityCheck;
    int priority = 0;
    bool IsAvailable(const std::string& placement) const { return availabilityCheck(placement); }
};

// A named moment at which an advertisement may be shown.
struct AdPlacementModel {
    AdModule placementModule;
    std::string placementName;
    std::string existedPlacementName; // whose settings it shares; empty for none
    std::vector<std::string> availabilityParametersKeys;
    PlacementCheck placementAvailabilityChecker;
};

struct RewardedVideoPlacementSettings {
    RewardedVideoShowingAdsState showAdsState = RewardedVideoShowingAdsState::Rewarded;
    float reward = 0;
};

struct AbTestRvSettings {
    std::vector<RewardedVideoShowingAdsState> RewardedMain{RewardedVideoShowingAdsState::None,
        RewardedVideoShowingAdsState::FreeReward, RewardedVideoShowingAdsState::None,
        RewardedVideoShowingAdsState::Rewarded};
    std::vector<RewardedVideoShowingAdsState> RewardedLoop{
        RewardedVideoShowingAdsState::Rewarded, RewardedVideoShowingAdsState::None};
    float RewardValue = 50;
    DESCRIBE(AbTestRvSettings, (), RewardedMain, RewardedLoop, RewardValue)
};

struct RvPlacementAbTestData {
    std::string PlacementName;
    AbTestRvSettings RvSettings;
};

class IAdvertisingAbTestData : public IAbTestData {
    DESCRIBE(IAdvertisingAbTestData, (IAbTestData))
};

class ICrossPromoAdvertisingAbTestData : public IAdvertisingAbTestData {
public:
    int xPromoIntersititalPresentationOffset = 0, xPromoInterstitialMaxPerDay = 0,
        xPromoFirstInterstitialShowNumber = 0;
    DESCRIBE(ICrossPromoAdvertisingAbTestData, (IAdvertisingAbTestData), xPromoIntersititalPresentationOffset,
        xPromoInterstitialMaxPerDay, xPromoFirstInterstitialShowNumber)
};

class IAbTestRewardSettingsData : public IAdvertisingAbTestData {
public:
    virtual std::vector<RvPlacementAbTestData> GetRewardsSettings() const = 0;
};

// What the advertising layer must know of the game.
class IAdvertisingNecessaryInfo : public Engine::EventOwner<IAdvertisingNecessaryInfo> {
public:
    virtual bool IsPersonalDataDeleted() const = 0;
    Engine::EventOf<IAdvertisingNecessaryInfo> OnPersonalDataDeletingDetect;
    virtual int CurrentPlayerLevel() const = 0;
    Engine::EventOf<IAdvertisingNecessaryInfo, int> OnPlayerLevelUpdate;
};

// What a service tells of one advertisement. Facts that a report has nothing to say about stay as they are here.
struct AdReport {
    std::string adIdentifier;
    AdActionResultType result = AdActionResultType::Success;
    std::string errorDescription;
    int delay = 0;
};

// The advertisements of one module that one service brings. Everything is told on the main thread.
class IEventAds : public Engine::EventOwner<IEventAds> {
public:
    Engine::EventOf<IEventAds, const AdReport&> OnAdRequested, OnAdRespond, OnAdShow, OnAdHide, OnAdClick, OnAdExpire;
    Engine::EventOf<IEventAds, const AdReport&, const std::string& /*json*/, float /*revenue*/> OnImpressionDataReceive;
};

// One network that brings advertisements. It loads them by itself once it has started.
class IAdvertisingService : public IInitializable {
public:
    // Whether this device can use the service; else it is never started.
    virtual bool IsSupportedByCurrentPlatform() const = 0;
    virtual std::string ServiceName() const = 0;
    virtual std::vector<std::shared_ptr<IEventAds>> SupportedAdsModules() const = 0;
};

using AdResultCallback = std::function<void(AdActionResultType)>;

class IAdvertisingManager : public virtual IInitializationResultNotifier,
                            public Engine::EventOwner<IAdvertisingManager> {
public:
    Engine::EventOf<IAdvertisingManager, AdModule, AdActionResultType> OnAdRespond, OnAdShow, OnAdHide;
    Engine::EventOf<IAdvertisingManager, AdModule> OnAdClick;
    virtual void Initialize(std::vector<std::shared_ptr<IAdvertisingService>> adServices,
        std::shared_ptr<IAdvertisingNecessaryInfo> advertisingInfo,
        std::vector<std::shared_ptr<IAdvertisingAbTestData>> abTestData,
        std::vector<AdAvailabilityParameter> adAvailabilityParameters,
        std::vector<AdPlacementModel> advertisingPlacements) = 0;
    virtual void TryShowAdByModule(
        AdModule module, const std::string& adShowingPlacement, AdResultCallback callback = {}) = 0;
    virtual void TryHideAdByModule(AdModule module, AdResultCallback callback = {}) = 0;
    virtual bool IsAdModuleByPlacementAvailable(AdModule module, const std::string& placementName) = 0;
    virtual RewardedVideoPlacementSettings GetPlacementSettings(const std::string& placement) = 0;
    virtual void LockAd(AdModule adModule, const std::string& reason) = 0;
    virtual void UnlockAd(AdModule adModule, const std::string& reason) = 0;
    // The service of exactly this type, among those that have started.
    virtual std::shared_ptr<IAdvertisingService> GetService(const Engine::Type& type) = 0;
    template <class T> std::shared_ptr<T> GetService() {
        return std::dynamic_pointer_cast<T>(GetService(Engine::TypeOf<T>()));
    }
    virtual bool IsFullScreenAdShowing() const = 0;
    virtual void CreateInactivityTimer(std::function<bool()> checkCondition) = 0;

protected:
    using Engine::EventOwner<IAdvertisingManager>::Raise, IInitializationResultNotifier::Raise;
};

class IAdvertisingManagerSettings : public Engine::Interface {
public:
    std::vector<std::shared_ptr<IAdvertisingService>> AdServices;
    std::shared_ptr<IAdvertisingNecessaryInfo> AdvertisingInfo;
    std::vector<std::shared_ptr<IAdvertisingAbTestData>> AbTestData;
    std::vector<AdAvailabilityParameter> AdAvailabilityParameters;
    std::vector<AdPlacementModel> AdvertisingPlacements;
};

// The facts of one cross-promotion advertisement.
class ICrossPromoAdData : public Engine::Interface {
public:
    virtual std::string AppId() const = 0;
    virtual std::string AppName() const = 0;
    virtual std::string StoreId() const = 0;
    virtual std::string StoreUrl() const = 0;
    virtual std::string DeepLink() const = 0;
    virtual std::string VideoPortraitUrl() const = 0;
    virtual std::string VideoLandscapeUrl() const = 0;
    virtual std::string CampaignName() const = 0;
    virtual std::string CampainId() const = 0;
    virtual std::string ClickLookbackPeriod() const = 0;
    virtual std::string ViewthroughLookbackPeriod() const = 0;
    virtual std::string MediaSource() const = 0;
    virtual std::string PortraitContentName() const = 0;
    virtual std::string PromotionId() const = 0;
    virtual std::string PromotionName() const = 0;
    virtual std::string LandscapeContentName() const = 0;
    virtual std::string CurrentAppId() const = 0;
};

class ICrossPromoTracker : public Engine::EventOwner<ICrossPromoTracker> {
public:
    virtual std::string CampaignName() const = 0;
    virtual void Initialize() = 0;
    virtual void TrackImpression(
        const ICrossPromoAdData& data, const std::string& placement, const std::string& version) = 0;
    virtual void TrackClickAndOpenStore(
        const ICrossPromoAdData& data, const std::string& placement, const std::string& version) = 0;
    virtual void TrackAdShow(const std::string& eventName, const std::string& status, const ICrossPromoAdData& data,
        const std::string& isWatched) = 0;
    Engine::EventOf<ICrossPromoTracker> OnConversionDataReceived;
};

}
