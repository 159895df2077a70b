#include "game/common/CustomAdvertisingManager.h"

#include "engine/core/MainThread.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/start/Services.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

using Modules::General::Abstraction::AdActionResultType;
using Modules::General::Abstraction::AdModule;
using Modules::General::Services::AdvertisingManager;

void CustomAdvertisingManager::InitListeners() {
    auto manager = AdvertisingManager();
    if (!manager) return;
    // The notices may come from the phone's own thread.
    manager->OnAdShow += [](AdModule module, AdActionResultType result) {
        if (result != AdActionResultType::Success) return;
        Engine::MainThread::Run(
            [module] { module == AdModule::Banner ? OnBannerVisibilityChanged(true) : OnAdvertismentShowStarted(); });
    };
    manager->OnAdHide += [](AdModule module, AdActionResultType) {
        Engine::MainThread::Run(
            [module] { module == AdModule::Banner ? OnBannerVisibilityChanged(false) : OnAdvertismentShowEnded(); });
    };
}

void CustomAdvertisingManager::ShowInterstitial(const std::string& placement, Callback callback) {
    OnTracked("interstitial_time", placement);
    auto answer = [=](AdActionResultType result) {
        if (result != AdActionResultType::NoInternet) OnTracked("interstitial_request", placement);
        if (callback) callback(result == AdActionResultType::Success);
    };
    if (auto manager = AdvertisingManager())
        manager->TryShowAdByModule(AdModule::Interstitial, placement, answer);
    else
        answer(AdActionResultType::NotAvailable);
}

void CustomAdvertisingManager::ShowVideo(Callback callback, const std::string& placement) {
    OnTracked("video_time", placement);
    auto answer = [=](AdActionResultType result) {
        if (result != AdActionResultType::NoInternet) OnTracked("video_request", placement);
        if (result == AdActionResultType::NotAvailable) OnTracked("video_popup", placement);
        if (result == AdActionResultType::NoInternet) GuiPopupManager::Instance()->ShowNow(GuiPopupType::NoInternet);
        if (result == AdActionResultType::NotAvailable) GuiPopupManager::Instance()->ShowNow(GuiPopupType::NoVideo);
        if (callback) callback(result == AdActionResultType::Success);
    };
    if (auto manager = AdvertisingManager())
        manager->TryShowAdByModule(AdModule::RewardedVideo, placement, answer);
    else
        answer(AdActionResultType::NotAvailable);
}

}
