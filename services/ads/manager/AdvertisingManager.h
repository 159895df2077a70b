#pragma once

#include <map>

#include "engine/core/DateTime.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/start/InitializationQueue.h"
#include "services/ads/manager/AdAnalyticsTracker.h"
#include "services/ads/manager/AdPlacements.h"
#include "services/ads/manager/AdvertisingController.h"

namespace Modules::Advertising {

// What the game tells the advertising manager; registered before the start-up queue runs.
struct AdvertisingManagerSettings : General::Abstraction::IAdvertisingManagerSettings {
    DESCRIBE(AdvertisingManagerSettings, (General::Abstraction::IAdvertisingManagerSettings))
};

// When advertisements may be shown. Times are seconds; a player must be above a minimum level.
struct DefaultAdvertisingTestData : General::Abstraction::IAdvertisingAbTestData {
    using AdModule = General::Abstraction::AdModule;
    std::map<AdModule, float> advertisingAvailabilityEventInfo{
        {AdModule::RewardedVideo, 10.0f}, {AdModule::Interstitial, 15.0f}, {AdModule::Banner, 5.0f}};
    int minLevelForBannerShowing = 0, minLevelForInterstitialShowing = 0;
    float delayBetweenInterstitials = 30;
    bool isNeedShowInterstitialBeforeResult = true, isNeedShowInterstitialAfterResult = false,
         isNeedShowInterstitialAfterBackground = true, isNeedShowInactivityInterstitial = true;
    float delayBetweenInactivityInterstitials = 60;
    bool isNeedShowSettingsOpenInterstitials = false, isNeedShowSettingsCloseInterstitials = false,
         isNeedShowGalleryOpenInterstitials = false, isNeedShowGalleryCloseInterstitials = false,
         isNeedShowInGameRestartInterstitial = false, isNeedShow9ChestInterstitial = true,
         isNeedShowInterstitialAfterSegment = true;

    DESCRIBE(DefaultAdvertisingTestData, (General::Abstraction::IAdvertisingAbTestData),
        advertisingAvailabilityEventInfo, minLevelForBannerShowing, minLevelForInterstitialShowing,
        delayBetweenInterstitials, isNeedShowInterstitialBeforeResult, isNeedShowInterstitialAfterResult,
        isNeedShowInterstitialAfterBackground, isNeedShowInactivityInterstitial, delayBetweenInactivityInterstitials,
        isNeedShowSettingsOpenInterstitials, isNeedShowSettingsCloseInterstitials, isNeedShowGalleryOpenInterstitials,
        isNeedShowGalleryCloseInterstitials, isNeedShowInGameRestartInterstitial, isNeedShow9ChestInterstitial,
        isNeedShowInterstitialAfterSegment)
};

// Decides whether an advertisement may be shown, shows it and answers how it went. Besides what the game asks for, it
// keeps the banner up where nothing locks it, and shows an interstitial when the player comes back from the background
// or hasn't touched the screen for a while. For the main thread.
class AdvertisingManager : public General::Abstraction::IAdvertisingManager,
                           public General::IInitializableService,
                           protected General::ServicesInitializer {
public:
    AdvertisingManager();
    ~AdvertisingManager() override;

    // The game's own manager, once it has started.
    static std::shared_ptr<General::Abstraction::IAdvertisingManager> Instance();

    // The game starts even when one of the networks fails.
    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    void Initialize(std::vector<std::shared_ptr<IAdvertisingService>> adServices,
        std::shared_ptr<General::Abstraction::IAdvertisingNecessaryInfo> advertisingInfo,
        std::vector<std::shared_ptr<General::Abstraction::IAdvertisingAbTestData>> abTestData,
        std::vector<General::Abstraction::AdAvailabilityParameter> adAvailabilityParameters,
        std::vector<General::Abstraction::AdPlacementModel> advertisingPlacements) override;

    // A refusal is answered at once.
    void TryShowAdByModule(
        AdModule module, const std::string& adShowingPlacement, AdResultCallback callback = {}) override;
    // Only banners can be taken away.
    void TryHideAdByModule(AdModule module, AdResultCallback callback = {}) override;
    bool IsAdModuleByPlacementAvailable(AdModule module, const std::string& placementName) override;
    General::Abstraction::RewardedVideoPlacementSettings GetPlacementSettings(const std::string& placement) override;

    // Each lock needs its own unlock. A banner comes and goes at once, a full-screen advertisement is only refused.
    void LockAd(AdModule module, const std::string& reason) override;
    void UnlockAd(AdModule module, const std::string& reason) override;

    using IAdvertisingManager::GetService;
    std::shared_ptr<IAdvertisingService> GetService(const Engine::Type& type) override;
    bool IsFullScreenAdShowing() const override;
    bool IsBannerShowing() const { return bannerController.IsShowing(); }
    // Whether one of the maker's own advertisements takes the next interstitial's place.
    bool IsCrossPromoAvailable();

    void CreateInactivityTimer(std::function<bool()> checkCondition) override;
    float InactivityTime() const;
    void ResetInactivityTimer();

protected:
    // What the advertising services have told. A game that wants to know more calls these first.
    virtual void Controller_OnAdRespond(AdModule module, const AdReport& report);
    virtual void Controller_OnAdShow(AdModule module, const AdReport& report);
    virtual void Controller_OnAdHide(AdModule module, const AdReport& report);

private:
    void AddPredefinedConditions();
    void AddPredefinedPlacements();
    AdvertisingController* ControllerOf(AdModule module); // null for a module that nobody brings
    void UpdateBannerVisibility(const std::string& placement, AdResultCallback callback = {});
    bool IsReady(AdModule module, AdvertisingController& controller, const std::string& placement) const;
    std::vector<std::string>& LockReasons(AdModule module);
    void ShowAdAfterReturn(bool isEntered);
    void ShowAdWhenInactive();
    const DefaultAdvertisingTestData& TestData() const;
    const General::Abstraction::ICrossPromoAdvertisingAbTestData& CrossPromoTestData() const;
    General::Abstraction::IAdvertisingNecessaryInfo& NecessaryInfo() const;

    AdPlacements placements;
    AdsRewardedVideoPlacements rewardedVideoPlacements;
    AdAnalyticsTracker analyticsTracker;
    InterstitialController interstitialController;
    BannerController bannerController;
    RewardedVideoController rewardedVideoController;
    CrossPromoController crossPromoController;

    std::shared_ptr<General::Abstraction::IAdvertisingNecessaryInfo> advertisingNecessaryInfo;
    std::shared_ptr<DefaultAdvertisingTestData> testData;
    std::shared_ptr<General::Abstraction::ICrossPromoAdvertisingAbTestData> crossPromoTestData;
    std::map<AdModule, std::vector<std::string>> lockAdReasons{
        {AdModule::Banner, {}}, {AdModule::Interstitial, {}}, {AdModule::RewardedVideo, {}}};
    Engine::DateTime lastInterstitialShowDateTime = Engine::DateTime::Minimum();
    int interstitialTimesShown = 0; // in this run
    bool isNeedShowBanner = false;
    Engine::Callback<void(General::InitializationStatus)> onStarted;
    Engine::Listening listening;

    DESCRIBE(AdvertisingManager, (General::Abstraction::IAdvertisingManager, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        General::TakePlace<General::Abstraction::IAdvertisingManager>(type, 4);
    }
};

}
