#pragma once

#include "engine/device/Orientation.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "services/ads/mediation/AdvertisingEditorSettings.h"

namespace Modules::Advertising {

// A simulated banner, where a real one would lie on the device.
class BannerView : public Engine::Component {
public:
    struct BannerViewSettings {
        Engine::Vector2 size{0}, anchor{0}, positionShift{0}; // of the banner's middle
    };
    static BannerViewSettings GetBannerSettings(
        const CustomBannerSettings& settings, Engine::DeviceOrientation orientation = Engine::Orientation::OfDevice());

    void Show(const CustomBannerSettings& settings, const std::string& placement);
    void Hide() { Owner().SetActive(false); }

private:
    Engine::Ref<Engine::TextGraphic> viewText;
    DESCRIBE(BannerView, Engine::Component, viewText)
};

// Counts down, then calls back once.
class SimpleTimer {
public:
    float RemainingTime() const { return remainingTime; }
    void Reset(float duration, std::function<void()> callback = {});
    void Tick(float seconds);

private:
    float remainingTime = 0;
    std::function<void()> onComplete;
};

// Draws the simulated advertisements: a labelled banner, or a full screen with a countdown.
class AdvertisingEditorCanvas : public Engine::Component {
public:
    // Made from its template when first asked for.
    static Engine::Ref<AdvertisingEditorCanvas> Instance();

    // Raised in the frame after an advertisement has been hidden.
    static inline Engine::EventOf<AdvertisingEditorCanvas, AdModule, AdActionResultType> OnEditorAdHide;

    // The callback follows in the next frame: every simulated advertisement can be shown.
    void Show(AdModule module, const std::string& placement, const AdvertisingEditorSettings& settings,
        Engine::Action onShown);
    void HideAdView(AdModule module, AdActionResultType result);

protected:
    void OnAwake() override;
    void Update() override;

private:
    void CloseButton_OnClick();

    Engine::Ref<Engine::Button> closeButton;
    Engine::Ref<BannerView> bannerView;
    Engine::Ref<Engine::SceneObject> fullScreenAdView;
    Engine::Ref<Engine::TextGraphic> fullScreenAdText, timerText, placementText;
    SimpleTimer timer, interstitialCloseButtonTimer;
    AdModule currentModule = AdModule::None;
    std::vector<AdModuleSettings::AdCloseStatusHotKey> hotKeys;
    bool shouldTimersUseUnscaledDeltaTime = false;
    DESCRIBE(AdvertisingEditorCanvas, Engine::Component, closeButton, bannerView, fullScreenAdView, fullScreenAdText,
        timerText, placementText)
};

}
