/*
 * Carries one kind of advertisement from request to close. Initialize picks a module from each
 * service and listens to it, and a module can be shown once its service has reported success. Show
 * takes the first ready one and keeps the caller's callback; the service's later reports come back
 * through HandleShow and HandleHide, which clear isShowing, answer the callback and pass the event
 * on. Banners answer as soon as they are up, and cross promotion also keeps a daily count in the
 * preferences.
 */
#include "services/ads/manager/AdvertisingController.h"

#include <algorithm>

#include "engine/core/DateTime.h"
#include "engine/core/Errors.h"
#include "engine/core/Type.h"
#include "engine/device/Preferences.h"
#include "framework/general/debug/CustomDebug.h"
#include "services/ads/manager/AdAnalyticsTracker.h"

namespace Modules::Advertising {

using Engine::NameOf;
using General::InitializationStatus;

// The maker's own network reports its advertisements itself.
static bool IsTracked(const ModuleImplementor& ads) { return ads.Service().ServiceName() != "crosspromo"; }

static void Log(const ModuleImplementor& ads, const char* event, const AdReport& report, const std::string& rest = {}) {
    General::CustomDebug::LogFormat("On {0} {1}: AdType = {2}; AdId = {3}{4}", ads.Service().ServiceName(), event,
        NameOf(ads.Module()), report.adIdentifier, rest);
}

static std::string Describe(const AdReport& report) {
    return "; Result = " + NameOf(report.result) + "; Error: " + report.errorDescription +
        "; Delay = " + std::to_string(report.delay);
}

void AdvertisingController::Initialize(const Services& allServices, AdAnalyticsTracker& sharedTracker) {
    tracker = &sharedTracker;
    services = allServices;
    for (const auto& service : services) {
        for (const auto& module : service->SupportedAdsModules()) {
            // Accept gives null for modules of another kind. The first match ends the search, so a
            // service adds at most one module to this controller.
            ModuleImplementor* ads = Accept(*module);
            if (!ads) continue;
            // The order in started is that in which the services report success, not that of the
            // list, and FindAvailable prefers the earlier ones. A service that reports success
            // twice is entered once.
            listening.To(service->OnServiceInitialized, [this, ads](auto&, InitializationStatus status) {
                if (status == InitializationStatus::Success &&
                    std::find(started.begin(), started.end(), ads) == started.end())
                    started.push_back(ads);
            });
            Listen(*ads);
            break;
        }
    }
}

void AdvertisingController::Listen(ModuleImplementor& ads) {
    listening.To(ads.OnAdRequested, [this, &ads](const AdReport& report) {
        tracker->SendAdRequested(ads, report);
        Log(ads, "AdRequested", report);
    });
    listening.To(ads.OnAdRespond, [this, &ads](const AdReport& report) {
        if (IsTracked(ads)) tracker->SendAdRespond(ads, report);
        Log(ads, "AdRespond", report, Describe(report));
        OnAdRespond(ads.Module(), report);
    });
    listening.To(ads.OnAdShow, [this, &ads](const AdReport& report) { HandleShow(ads, report); });
    listening.To(ads.OnAdHide, [this, &ads](const AdReport& report) { HandleHide(ads, report); });
    listening.To(ads.OnAdClick, [this, &ads](const AdReport& report) {
        if (IsTracked(ads)) tracker->SendAdClick(ads, report, advertisingPlacement);
        Log(ads, "AdClick", report, ";");
        OnAdClick(ads.Module());
    });
    listening.To(ads.OnAdExpire, [this, &ads](const AdReport& report) {
        tracker->SendAdExpire(ads, report);
        Log(ads, "AdExpire", report, "; Delay = " + std::to_string(report.delay));
    });
    listening.To(
        ads.OnImpressionDataReceive, [this, &ads](const AdReport& report, const std::string& json, float revenue) {
            tracker->SendImpressionDataReceive(ads, report, json, revenue);
            Log(ads, "ImpressionDataReceive", report, ";");
        });
}

// On failure the state is cleared and the callback answered before listeners hear of it, so they
// already find the controller free. On success a full-screen advertisement keeps its callback
// until HandleHide.
void AdvertisingController::HandleShow(ModuleImplementor& ads, const AdReport& report) {
    if (IsTracked(ads)) tracker->SendAdShow(ads, report, advertisingPlacement);
    if (report.result != AdActionResultType::Success) {
        isShowing = false;
        Answer(report.result);
    }
    Log(ads, "AdShow", report, Describe(report));
    OnAdShow(ads.Module(), report);
    OnShown(report);
}

void AdvertisingController::HandleHide(ModuleImplementor& ads, const AdReport& report) {
    isShowing = false;
    // The callback is taken out first: a listener may ask for the next advertisement at once, with one of its own.
    auto callback = std::exchange(pendingCallback, {});
    Log(ads, "AdHide", report, "; Result = " + NameOf(report.result) + "; Error: " + report.errorDescription + ";");
    // Listeners come before the callback here, with isShowing already false, so they can bring
    // back what the advertisement had displaced.
    OnAdHide(ads.Module(), report);
    if (callback) callback(report.result);
}

void AdvertisingController::Answer(AdActionResultType result) {
    // Emptied before the call, so the callback can't be answered twice and may itself start a new
    // Show.
    if (auto callback = std::exchange(pendingCallback, {})) callback(result);
}

// Services behind the first ready one are not asked, so no availability event is sent for them.
ModuleImplementor* AdvertisingController::FindAvailable(const std::string& placement) {
    for (ModuleImplementor* ads : started) {
        bool isAvailable = ads->IsAvailable();
        tracker->SendAdAvailabilityCheck(*ads, isAvailable, placement);
        if (isAvailable) return ads;
    }
    return nullptr;
}

void AdvertisingController::Show(const std::string& placement, AdResultCallback callback) {
    ModuleImplementor* ads = isShowing ? nullptr : FindAvailable(placement);
    if (!ads) {
        if (callback) callback(AdActionResultType::NotAvailable);
        return;
    }
    // All state is set before the service is called, because its report may arrive while ads->Show
    // is still running and would find the wrong placement or no callback.
    advertisingPlacement = placement;
    pendingCallback = std::move(callback);
    isShowing = true;
    BeforeShow();
    ads->Show(placement);
}

void AdvertisingController::Hide(AdResultCallback callback) {
    isShowing = false;
    if (callback) callback(AdActionResultType::Error);
    throw Engine::NotImplementedError(std::string("Hide") + name + " method for I" + name + " not implemented");
}

void BannerController::Show(const std::string& placement, AdResultCallback callback) {
    if (!placement.empty()) advertisingPlacement = placement;
    // A banner that is already up isn't asked for again and counts as Success below. The cast
    // holds because Accept lets only BannerModuleImplementor into started.
    auto* ads = isShowing ? nullptr : static_cast<BannerModuleImplementor*>(FindAvailable(advertisingPlacement));
    if (!ads) {
        if (callback) callback(isShowing ? AdActionResultType::Success : AdActionResultType::NotAvailable);
        return;
    }
    pendingCallback = std::move(callback);
    isShowing = true;
    active = ads;
    ads->Show(advertisingPlacement);
}

void BannerController::Hide(AdResultCallback callback) {
    isShowing = false;
    if (auto* ads = std::exchange(active, nullptr)) ads->Hide();
    if (callback) callback(AdActionResultType::Success);
}

// A failure was already answered by HandleShow. If Hide has cleared active in the meantime, a late
// success leaves isShowing false.
void BannerController::OnShown(const AdReport& report) {
    if (report.result != AdActionResultType::Success) return;
    // Word that it was hidden before may have come after it was asked for again.
    isShowing = active;
    Answer(report.result);
}

static constexpr const char *CountKey = "interstitialTimesShown", *FirstShownKey = "interstitialFirstShown";

int CrossPromoController::CountInterstitialShownPerDay() const { return Engine::Preferences::GetInt(CountKey); }

// The day runs from the first promotion, not from midnight: one first shown on Monday at noon is
// forgotten at the first check after Tuesday noon. Without a stored time, -1 gives a moment long
// past, so a leftover count is cleared too.
void CrossPromoController::UpdateInterstitialDailyData() {
    auto firstShown = Engine::DateTime::FromUnixSeconds(Engine::Preferences::GetInt(FirstShownKey, -1));
    if (firstShown.Age() > Engine::TimeSpan::FromDays(1) && CountInterstitialShownPerDay())
        Engine::Preferences::SetInt(CountKey, 0);
}

// Clearing the old count comes first: were it still 5, BeforeShow would make it 6, and OnShown,
// which waits for 1, would not start a new day. Unlike the base method this one sends no
// availability events.
ModuleImplementor* CrossPromoController::FindAvailable(const std::string&) {
    UpdateInterstitialDailyData();
    auto found =
        std::find_if(started.begin(), started.end(), [](ModuleImplementor* ads) { return ads->IsAvailable(); });
    return found == started.end() ? nullptr : *found;
}

void CrossPromoController::BeforeShow() { Engine::Preferences::SetInt(CountKey, CountInterstitialShownPerDay() + 1); }

void CrossPromoController::OnShown(const AdReport&) {
    if (CountInterstitialShownPerDay() == 1)
        Engine::Preferences::SetInt(FirstShownKey, Engine::DateTime::UtcNow().ToUnixSeconds());
}

}
