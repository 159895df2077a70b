#pragma once

#include "framework/general/abstraction/Advertising.h"
#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::MoPub {

using General::Abstraction::AdModule;

// The names by which the mediated networks know the game. What is empty isn't used.
struct MoPubAbTestKeysData : General::Abstraction::IAbTestData {
    bool isSmartBannerEnabled = false;
    std::string moPubRewardedVideoModuleId, moPubInterstitialModuleId, moPubBannerModuleId;
    std::string adColonyMoPubAdapterAppId;
    std::optional<std::vector<std::string>> adColonyMoPubAdapterAllZoneIds;
    std::string adMobMoPubAdapterApplicationId;
    bool adMobMoPubAdapterNpa = false;
    std::string applovinMoPubAdapterSdkKey, chartboostMoPubAdapterAppId, chartboostMoPubAdapterAppSignature,
        ironSourceMoPubAdapterApplicationKey, tencentMoPubAdapterAppId, engineAdsMoPubAdapterGameId,
        vungleMoPubAdapterAppId, pangleMoPubAdapterAppId, mintegralMoPubAdapterAppId, mintegralMoPubAdapterAppKey,
        fyberMoPubAdapterAppId;

    DESCRIBE(MoPubAbTestKeysData, (General::Abstraction::IAbTestData), isSmartBannerEnabled, moPubRewardedVideoModuleId,
        moPubInterstitialModuleId, moPubBannerModuleId, adColonyMoPubAdapterAppId, adColonyMoPubAdapterAllZoneIds,
        adMobMoPubAdapterApplicationId, adMobMoPubAdapterNpa, applovinMoPubAdapterSdkKey, chartboostMoPubAdapterAppId,
        chartboostMoPubAdapterAppSignature, ironSourceMoPubAdapterApplicationKey, tencentMoPubAdapterAppId,
        engineAdsMoPubAdapterGameId, vungleMoPubAdapterAppId, pangleMoPubAdapterAppId, mintegralMoPubAdapterAppId,
        mintegralMoPubAdapterAppKey, fyberMoPubAdapterAppId)
};

struct MoPubBannerSettings {
    enum class MoPubBannerSizeType {
        BannerType_320x50,
        BannerType_300x250,
        BannerType_728x90,
        BannerType_160x600,
        BaneerType_Custom,
        BannerType_SmartBanner
    };
    enum class MoPubBannerPosition { Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
    bool isNeedUseSafeArea = true;
    MoPubBannerSizeType sizeType{};
    MoPubBannerPosition position{};
    Engine::Vector2 customBannerSize{0};
    DESCRIBE(MoPubBannerSettings, (), isNeedUseSafeArea, sizeType, position, customBannerSize)
};
DESCRIBE_ENUM(MoPubBannerSettings::MoPubBannerSizeType, BannerType_320x50, BannerType_300x250, BannerType_728x90,
    BannerType_160x600, BaneerType_Custom, BannerType_SmartBanner)
DESCRIBE_ENUM(MoPubBannerSettings::MoPubBannerPosition, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight)

// One mediated network, as the plug-in is told of it.
struct MoPubAdapter {
    std::string configurationClassName;
    Engine::JsonNode::Members configuration;
    int modules = 0; // bits of AdModule
    bool isOnAndroid = true;
    bool isCustom = false; // also listed by name
};

struct ModuleInfo {
    AdModule module{};
    std::string moduleId; // the ad unit
    DESCRIBE(ModuleInfo, (), module, moduleId)
};

// What the mediation starts with.
struct MoPubSettings {
    std::vector<ModuleInfo> moduleInfos;
    MoPubBannerSettings bannerSettings;
    bool isTestModeActive = false;
    std::vector<MoPubAdapter> adapters;
    bool isNeedShowUserConsentDialog = false; // one that the plug-in brings
};

// The mediation's part of the settings. Remote values win over these wherever they say anything.
class ZkMoPubSettings : public General::ScriptableSingleton<ZkMoPubSettings> {
public:
    MoPubSettings GetMoPubSettings() const;
    const std::vector<ModuleInfo>& ModuleInfos() const { return moduleInfos; }
    bool IsTestModeActive() const;
    void SetAbTestKeysData(std::shared_ptr<const MoPubAbTestKeysData> data);

private:
    std::vector<MoPubAdapter> SelectedAdapters() const;

    std::vector<ModuleInfo> moduleInfos;
    MoPubBannerSettings bannerSettings;
    bool isTestModeActive = false;
    int moPubAdapterTypes = -1; // bits of the networks in use; -1 for all
    MoPubAbTestKeysData keys;
    std::string tencentUserActionId, tencentSecretKey;
    std::shared_ptr<const MoPubAbTestKeysData> remoteKeys;

    DESCRIBE(ZkMoPubSettings, General::ScriptableSingleton<ZkMoPubSettings>, moduleInfos, bannerSettings,
        isTestModeActive, moPubAdapterTypes, keys, tencentUserActionId, tencentSecretKey)
};

}
