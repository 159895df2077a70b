#include "services/analytics/AppsFlyerCrossPromoTracker.h"

#include "engine/device/Application.h"
#include "framework/general/device/DeviceInfo.h"
#include "framework/general/start/Services.h"
#include "services/analytics/ZkAppsFlyerManager.h"
#include "services/analytics/privacy/UserConsent.h"

namespace Modules::Analytics {

using std::string;
using ZkAppsFlyerManager::LinkParameters;

static LinkParameters GetData(
    const General::Abstraction::ICrossPromoAdData& data, const string& placement, const string& version) {
    return {{"pid", data.MediaSource()}, {"c", data.CampaignName()}, {"af_c_id", data.CampainId()},
        {"af_ad", data.PromotionName()}, {"af_siteid", data.CurrentAppId()}, {"af_sub1", version},
        {"af_sub2", placement}, {"af_sub5", data.CurrentAppId()}, {"af_click_lookback", data.ClickLookbackPeriod()},
        {"af_viewthrough_lookback", data.ViewthroughLookbackPeriod()}};
}

string AppsFlyerCrossPromoTracker::CampaignName() const { return ZkAppsFlyerManager::GetCampaignName(); }

void AppsFlyerCrossPromoTracker::Initialize() {
    advertisingIdentifierService = General::Services::GetService<General::IAdvertisingIdentifier>();
    listening.To(ZkAppsFlyerManager::OnConversionDataReceived, [this] {
        listening.End();
        Raise(OnConversionDataReceived);
    });
    if (!ZkAppsFlyerManager::IsInitializationStarted())
        General::DeviceInfo::RequestDeviceId([](const string& deviceId) { ZkAppsFlyerManager::Initialize(deviceId); });
}

void AppsFlyerCrossPromoTracker::WithIdentifier(General::IAdvertisingIdentifier::Callback callback) {
    if (advertisingIdentifierService)
        advertisingIdentifierService->GetAdvertisingIdentifier(
            [callback](const string& id) { callback(Privacy::TellIdentifier(id)); });
}

void AppsFlyerCrossPromoTracker::TrackImpression(const AdData& data, const string& placement, const string& version) {
    WithIdentifier(
        [storeId = data.StoreId(), parameters = GetData(data, placement, version)](const string& id) mutable {
            parameters.emplace_back("advertising_id", id);
            ZkAppsFlyerManager::TrackCrossPromoImpression(storeId, parameters);
        });
}

void AppsFlyerCrossPromoTracker::TrackClickAndOpenStore(
    const AdData& data, const string& placement, const string& version) {
    WithIdentifier([storeId = data.StoreId(), page = data.StoreUrl(), parameters = GetData(data, placement, version)](
                       const string& id) mutable {
        using Engine::Application::OpenAddress;
        // Only a phone has the store itself.
        if (!OpenAddress("market://details?id=" + Engine::Encoding::ToAddressPart(storeId)) && !OpenAddress(page))
            return;
        parameters.emplace_back("advertising_id", id);
        ZkAppsFlyerManager::TrackCrossPromoClick(storeId, parameters);
    });
}

void AppsFlyerCrossPromoTracker::TrackAdShow(
    const string& eventName, const string& status, const AdData& data, const string& isWatched) {
    ZkAppsFlyerManager::EventParameters parameters{
        {"pid", "af_cross_promotion"}, {"status", status}, {"ad", data.PromotionName()}, {"appname", data.AppId()}};
    if (!isWatched.empty()) parameters["is_watched"] = isWatched;
    WithIdentifier([eventName, parameters](const string& id) mutable {
        parameters["advertising_id"] = id;
        ZkAppsFlyerManager::LogRichEvent(eventName, parameters);
    });
}

}
