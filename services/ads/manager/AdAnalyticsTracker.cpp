#include "services/ads/manager/AdAnalyticsTracker.h"

#include "engine/core/Type.h"
#include "framework/general/storage/CustomPreferences.h"
#include "services/analytics/CommonEvents.h"

namespace Modules::Advertising {

namespace CommonEvents = Analytics::CommonEvents;
using Engine::NameOf, Engine::DateTime;

static const char* TypeWord(AdModule module) {
    switch (module) {
    case AdModule::None: return "None";
    case AdModule::Banner: return "banner";
    case AdModule::Interstitial: return "interstitial";
    case AdModule::RewardedVideo: return "video";
    }
    return "";
}

static bool IsBanner(const ModuleImplementor& ads) { return ads.Module() == AdModule::Banner; }

void AdAnalyticsTracker::SendAdRequested(const ModuleImplementor& ads, const AdReport& report) const {
    if (!IsBanner(ads))
        CommonEvents::SendAdRequest(ads.Service().ServiceName(), TypeWord(ads.Module()), report.adIdentifier);
}

void AdAnalyticsTracker::SendAdRespond(const ModuleImplementor& ads, const AdReport& report) const {
    if (IsBanner(ads)) return;
    CommonEvents::SendAdRespond(ads.Service().ServiceName(), TypeWord(ads.Module()), report.delay,
        NameOf(report.result), report.errorDescription, report.adIdentifier);
}

void AdAnalyticsTracker::SendImpressionDataReceive(
    const ModuleImplementor& ads, const AdReport& report, const std::string& json, float revenue) const {
    CommonEvents::SendImpressionData(ads.Service().ServiceName(), json, report.adIdentifier, revenue);
}

void AdAnalyticsTracker::SendAdShow(
    const ModuleImplementor& ads, const AdReport& report, const std::string& placement) const {
    CommonEvents::SendAdShow(ads.Service().ServiceName(), TypeWord(ads.Module()), NameOf(report.result), report.delay,
        report.errorDescription, report.adIdentifier, placement);
}

void AdAnalyticsTracker::SendAdClick(
    const ModuleImplementor& ads, const AdReport& report, const std::string& placement) const {
    CommonEvents::SendAdClick(ads.Service().ServiceName(), TypeWord(ads.Module()), report.adIdentifier, placement);
}

void AdAnalyticsTracker::SendAdExpire(const ModuleImplementor& ads, const AdReport& report) const {
    if (!IsBanner(ads))
        CommonEvents::SendAdExpire(
            ads.Service().ServiceName(), TypeWord(ads.Module()), report.delay, report.adIdentifier);
}

void AdAnalyticsTracker::SendAdAvailabilityCheck(
    const ModuleImplementor& ads, bool isAvailable, const std::string& placement) const {
    if (IsBanner(ads) || !advertisingAvailabilityEventInfo) return;
    auto interval = advertisingAvailabilityEventInfo->find(ads.Module());
    if (interval == advertisingAvailabilityEventInfo->end()) return;
    std::string key = std::string("last_send_") + TypeWord(ads.Module()) + "_" + placement;
    if (General::CustomPreferences::GetDateTime(key).Age().TotalSeconds() < interval->second) return;
    CommonEvents::SendAdAvailabilityCheck(ads.Service().ServiceName(), TypeWord(ads.Module()), isAvailable, placement);
    General::CustomPreferences::SetDateTime(key, DateTime::Now());
    Engine::Preferences::SaveInBackground();
}

}
