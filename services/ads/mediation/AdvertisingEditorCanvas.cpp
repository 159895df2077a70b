#include "services/ads/mediation/AdvertisingEditorCanvas.h"

#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/core/Enumeration.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/scheduling/Scheduler.h"

namespace Modules::Advertising {

using Engine::Ref;

DESCRIBED(AdvertisingEditorCanvas)

void SimpleTimer::Reset(float duration, std::function<void()> callback) {
    remainingTime = duration;
    onComplete = std::move(callback);
    if (duration <= 0 && onComplete) std::exchange(onComplete, {})();
}

void SimpleTimer::Tick(float seconds) {
    if (remainingTime <= 0) return;
    remainingTime = std::max(remainingTime - seconds, 0.0f);
    if (remainingTime == 0 && onComplete) std::exchange(onComplete, {})();
}

Ref<AdvertisingEditorCanvas> AdvertisingEditorCanvas::Instance() {
    static Ref<AdvertisingEditorCanvas> instance;
    if (!instance) {
        auto made = Engine::Resources::Load<Engine::SceneObject>("AdvertisingEditorCanvas");
        if (!made) return {};
        auto object = Engine::Instantiate(*made);
        object->SetSurvivesLoads(true);
        instance = object->GetComponent<AdvertisingEditorCanvas>();
    }
    return instance;
}

void AdvertisingEditorCanvas::OnAwake() {
    fullScreenAdView->SetActive(false);
    bannerView->Hide();
    closeButton->OnClick += Engine::Bind(this, &AdvertisingEditorCanvas::CloseButton_OnClick);
}

void AdvertisingEditorCanvas::Show(
    AdModule module, const std::string& placement, const AdvertisingEditorSettings& settings, Engine::Action onShown) {
    currentModule = module;
    hotKeys = settings.SettingsOf(module).hotKeys;
    if (module == AdModule::Banner) {
        bannerView->Show(settings.BannerSettings(), placement);
    } else {
        const VideoSettings& video = settings.GetVideoSettings();
        shouldTimersUseUnscaledDeltaTime = video.shouldUseUnscaledDeltaTime;
        timer.Reset(video.fullScreenAdDuration);
        bool isVideo = module == AdModule::RewardedVideo;
        closeButton->Owner().SetActive(isVideo);
        if (!isVideo)
            interstitialCloseButtonTimer.Reset(
                video.interstitialCloseButtonDelay, [this] { closeButton->Owner().SetActive(true); });
        fullScreenAdView->SetActive(true);
        fullScreenAdText->SetText(Engine::NameOf(module));
        placementText->SetText(placement);
    }
    General::Scheduler::Instance()->CallMethodWithDelay(this, std::move(onShown), 0);
}

void AdvertisingEditorCanvas::HideAdView(AdModule module, AdActionResultType result) {
    if (module == AdModule::Banner)
        bannerView->Hide();
    else if (module == AdModule::Interstitial || module == AdModule::RewardedVideo)
        fullScreenAdView->SetActive(false);
    else
        return Engine::Log::Error("Try to hide advertising with unknown type!");
    // The keys that close this advertisement mustn't close the next one.
    if (module == currentModule) hotKeys.clear();
    General::Scheduler::Instance()->CallMethodWithDelay(
        this, [module, result] { OnEditorAdHide(module, result); }, 0);
}

void AdvertisingEditorCanvas::CloseButton_OnClick() {
    HideAdView(currentModule, timer.RemainingTime() <= 0 ? AdActionResultType::Success : AdActionResultType::Skip);
    timer.Reset(0);
}

void AdvertisingEditorCanvas::Update() {
    float seconds = shouldTimersUseUnscaledDeltaTime ? Engine::Time::UnscaledDelta() : Engine::Time::Delta();
    interstitialCloseButtonTimer.Tick(seconds);
    timer.Tick(seconds);
    timerText->SetText(std::to_string(static_cast<int>(std::ceil(timer.RemainingTime()))));
    for (const auto& key : hotKeys) {
        if (!Engine::Input::WasPressed(static_cast<Engine::Key>(key.hotkey))) continue;
        HideAdView(currentModule, key.closeResultType);
        timer.Reset(0);
        break;
    }
}

}
