#include "services/ads/mediation/ZkMoPubSettings.h"

#include "engine/device/Application.h"

namespace Modules::MoPub {

using std::string;

DESCRIBED(MoPubAbTestKeysData)
DESCRIBED(MoPubBannerSettings)
DESCRIBED(ModuleInfo)
DESCRIBED(ZkMoPubSettings)

MoPubSettings ZkMoPubSettings::GetMoPubSettings() const {
    return {moduleInfos, bannerSettings, IsTestModeActive(), SelectedAdapters()};
}
bool ZkMoPubSettings::IsTestModeActive() const { return isTestModeActive && Engine::Application::IsDebugBuild(); }

void ZkMoPubSettings::SetAbTestKeysData(std::shared_ptr<const MoPubAbTestKeysData> data) {
    remoteKeys = std::move(data);
    if (!remoteKeys) return;
    for (ModuleInfo& info : moduleInfos) {
        const string& remote = info.module == AdModule::RewardedVideo ? remoteKeys->moPubRewardedVideoModuleId
            : info.module == AdModule::Interstitial                   ? remoteKeys->moPubInterstitialModuleId
                                                                      : remoteKeys->moPubBannerModuleId;
        if (!remote.empty()) info.moduleId = remote;
    }
}

std::vector<MoPubAdapter> ZkMoPubSettings::SelectedAdapters() const {
    using Keys = MoPubAbTestKeysData;
    auto key = [this](string Keys::*name) {
        return remoteKeys && !((*remoteKeys).*name).empty() ? (*remoteKeys).*name : keys.*name;
    };
    auto standard = [](const char* name) { return "com.mopub.mobileads." + string(name) + "AdapterConfiguration"; };
    const auto& remoteZones = remoteKeys ? remoteKeys->adColonyMoPubAdapterAllZoneIds : std::nullopt;
    Engine::JsonNode zones{Engine::JsonNode::List()};
    for (const string& zone :
        remoteZones ? *remoteZones : keys.adColonyMoPubAdapterAllZoneIds.value_or(std::vector<string>()))
        zones.Add(zone);
    bool isNpa = remoteKeys ? remoteKeys->adMobMoPubAdapterNpa : keys.adMobMoPubAdapterNpa;

    constexpr int All = 7, Videos = 3;
    const std::pair<int, MoPubAdapter> adapters[] = {
        {1,
            {standard("AdColony"), {{"appId", key(&Keys::adColonyMoPubAdapterAppId)}, {"allZoneIds", zones.Write()}},
                All}},
        {2,
            {standard("GooglePlayServices"),
                {{"appid", keys.adMobMoPubAdapterApplicationId}, {"npa", isNpa ? "1" : "0"}}, All}},
        {4, {standard("AppLovin"), {{"sdk_key", key(&Keys::applovinMoPubAdapterSdkKey)}}, All}},
        {8,
            {standard("Chartboost"),
                {{"appId", key(&Keys::chartboostMoPubAdapterAppId)},
                    {"appSignature", key(&Keys::chartboostMoPubAdapterAppSignature)}},
                Videos}},
        {16, {standard("Facebook"), {{"native_banner", "1"}}, All}},
        {32, {standard("IronSource"), {{"applicationKey", key(&Keys::ironSourceMoPubAdapterApplicationKey)}}, Videos}},
        {256, {standard("EngineAds"), {{"gameId", key(&Keys::engineAdsMoPubAdapterGameId)}}, All}},
        {128, {standard("Vungle"), {{"appId", key(&Keys::vungleMoPubAdapterAppId)}}, All}},
        {1024, {standard("Pangle"), {{"app_id", key(&Keys::pangleMoPubAdapterAppId)}}, Videos, true, true}},
        {2048,
            {"MPGDTAdapterConfiguration",
                {{"app_id", key(&Keys::tencentMoPubAdapterAppId)}, {"userActionId", tencentUserActionId},
                    {"secretKey", tencentSecretKey}},
                All, false, true}},
        {512,
            {standard("Mintegral"),
                {{"appId", key(&Keys::mintegralMoPubAdapterAppId)},
                    {"appKey", key(&Keys::mintegralMoPubAdapterAppKey)}},
                All, true, true}},
        {4096, {standard("Fyber"), {{"appID", key(&Keys::fyberMoPubAdapterAppId)}}, All, true, true}},
    };
    std::vector<MoPubAdapter> selected;
    for (const auto& [type, adapter] : adapters)
        if (type & moPubAdapterTypes) selected.push_back(adapter);
    return selected;
}

}
