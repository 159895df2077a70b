#pragma once

#include <map>

#include "framework/general/abstraction/Advertising.h"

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

}
