#include "game/common/CustomAdvertisingManager.h"

#include "engine/core/MainThread.h"
#include "framework/general/start/Services.h"
#include "game/player/statistics/StatsManager.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

using Modules::General::Abstraction::AdActionResultType;
using Modules::General::Abstraction::AdModule;
using Modules::General::Services::AdvertisingManager;

static void HearShown(AdModule module, AdActionResultType result) {
    if (result != AdActionResultType::Success) return;
    // The notice may come from the phone's own thread.
    Engine::MainThread::Run([module] {
        if (module == AdModule::Banner)
            CustomAdvertisingManager::OnBannerVisibilityChanged(true);
        else
            CustomAdvertisingManager::OnAdvertismentShowStarted();
    });
}

static void HearHidden(AdModule module, AdActionResultType) {
    Engine::MainThread::Run([module] {
        if (module == AdModule::Banner)
            CustomAdvertisingManager::OnBannerVisibilityChanged(false);
        else
            CustomAdvertisingManager::OnAdvertismentShowEnded();
    });
}

void CustomAdvertisingManager::InitListeners() {
    auto manager = AdvertisingManager();
    if (!manager) return;
    manager->OnAdShow += HearShown;
    manager->OnAdHide += HearHidden;
}

static void Send(const std::string& eventName, const std::string& placement) {
    auto stats = StatsManager::Instance();
    stats->AnalyticsStats().SendGameEvent(
        eventName, {{"placement", placement}, {"session_number", stats->GameStats().SessionsCount()}});
}

// The engine's analytics count requests by their bare name too.
static void SendRequest(const std::string& eventName, const std::string& placement) {
    AnalyticsStats().SendSimpleEvent(eventName, AnalyticsType::Engine);
    Send(eventName, placement);
}

void CustomAdvertisingManager::ShowInterstitial(const std::string& placement, Callback callback) {
    Send("interstitial_time", placement);
    auto answer = [=](AdActionResultType result) {
        if (result != AdActionResultType::NoInternet) SendRequest("interstitial_request", placement);
        if (callback) callback(result == AdActionResultType::Success);
    };
    if (auto manager = AdvertisingManager())
        manager->TryShowAdByModule(AdModule::Interstitial, placement, answer);
    else
        answer(AdActionResultType::NotAvailable);
}

void CustomAdvertisingManager::ShowVideo(Callback callback, const std::string& placement) {
    Send("video_time", placement);
    auto answer = [=](AdActionResultType result) {
        if (result != AdActionResultType::NoInternet) SendRequest("video_request", placement);
        if (result == AdActionResultType::NotAvailable) Send("video_popup", placement);
        if (result == AdActionResultType::NoInternet)
            GuiPopupManager::Instance()->Show(GuiPopupType::NoInternet, false, true);
        if (result == AdActionResultType::NotAvailable)
            GuiPopupManager::Instance()->Show(GuiPopupType::NoVideo, false, true);
        if (callback) callback(result == AdActionResultType::Success);
    };
    if (auto manager = AdvertisingManager())
        manager->TryShowAdByModule(AdModule::RewardedVideo, placement, answer);
    else
        answer(AdActionResultType::NotAvailable);
}

}
