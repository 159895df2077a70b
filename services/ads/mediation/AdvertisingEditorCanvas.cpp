#include "services/ads/mediation/AdvertisingEditorCanvas.h"

#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Type.h"
#include "engine/input/Input.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/scheduling/Scheduler.h"

namespace Modules::Advertising {

using Engine::Ref;
using Engine::Vector2;

DESCRIBED(BannerView)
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
    // The close button and the keys belong to what fills the screen, also when a banner comes meanwhile.
    if (module != AdModule::Banner || !fullScreenAdView->IsActive()) {
        currentModule = module;
        hotKeys = settings.SettingsOf(module).hotKeys;
    }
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

BannerView::BannerViewSettings BannerView::GetBannerSettings(
    const CustomBannerSettings& settings, Engine::DeviceOrientation orientation) {
    using Engine::DeviceOrientation;
    using Size = CustomBannerSettings::BannerSizeType;
    using Position = CustomBannerSettings::BannerPosition;
    Vector2 base = settings.sizeType == Size::BannerType_320x50 ? Vector2(320, 50)
        : settings.sizeType == Size::BannerType_300x250         ? Vector2(300, 250)
        : settings.sizeType == Size::BannerType_728x90          ? Vector2(728, 90)
        : settings.sizeType == Size::BannerType_160x600         ? Vector2(160, 600)
                                                                : settings.customBannerSize;
    Vector2 size = base * std::nearbyint(static_cast<float>(settings.CurrentDeviceDPI()) / 160);

    Position position = settings.position;
    bool isTop = position == Position::Top || position == Position::TopLeft || position == Position::TopRight;
    bool isLeft = position == Position::TopLeft || position == Position::BottomLeft,
         isRight = position == Position::TopRight || position == Position::BottomRight;
    Vector2 anchor{isLeft ? 0 : isRight ? 1 : 0.5f, isTop ? 1 : 0};
    // The banner's middle lies inwards from the anchored edge, past the home button.
    Vector2 shift{isLeft ? size.x / 2
            : isRight    ? -size.x / 2
                         : 0,
        isTop ? -size.y / 2 : settings.HomeButtonAreaSize() + size.y / 2};

    float notch = settings.NotchAreaSize();
    if (orientation == DeviceOrientation::Portrait && isTop) shift.y -= notch;
    if (orientation == DeviceOrientation::PortraitUpsideDown && !isTop) shift.y += notch;
    if (orientation == DeviceOrientation::LandscapeLeft && isRight) shift.x -= notch;
    if (orientation == DeviceOrientation::LandscapeRight && isLeft) shift.x += notch;
    return {size, anchor, shift};
}

void BannerView::Show(const CustomBannerSettings& settings, const std::string& placement) {
    BannerViewSettings view = GetBannerSettings(settings);
    Engine::RectTransform& rect = RectOf(*this);
    rect.SetAnchors(view.anchor, view.anchor);
    rect.SetAnchoredPosition(view.positionShift);
    rect.SetSizeDelta(view.size);
    viewText->SetText("BANNER: " + placement);
    Owner().SetActive(true);
}

}
