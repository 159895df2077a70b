#pragma once

#include "services/ads/manager/ModuleImplementors.h"

namespace Modules::Advertising {

class AdAnalyticsTracker;

// Shows the advertisements of one module: through the first started service that has one ready.
class AdvertisingController {
public:
    using Services = std::vector<std::shared_ptr<IAdvertisingService>>;
    virtual ~AdvertisingController() = default;

    Engine::EventOf<AdvertisingController, AdModule, const AdReport&> OnAdRespond, OnAdShow, OnAdHide;
    Engine::EventOf<AdvertisingController, AdModule> OnAdClick;

    // To be called before the services start.
    void Initialize(const Services& services, AdAnalyticsTracker& tracker);

    bool IsShowing() const { return isShowing; }
    // Where the current or last advertisement was shown.
    const std::string& AdvertisingPlacement() const { return advertisingPlacement; }
    virtual bool IsAvailable(const std::string& placement) { return FindAvailable(placement); }

    // The callback hears once: that nothing could be shown, or how the advertisement was closed.
    virtual void Show(const std::string& placement, AdResultCallback callback);
    // An advertisement that fills the screen can't be taken away: the callback hears of the error, which is then
    // thrown. But the advertisement no longer counts as shown, so that one which never tells of its end blocks nothing.
    virtual void Hide(AdResultCallback callback);

protected:
    explicit AdvertisingController(const char* name) : name(name) {}
    virtual ModuleImplementor* Accept(General::Abstraction::IEventAds& ads) const = 0;
    virtual ModuleImplementor* FindAvailable(const std::string& placement);
    // Called before the service shows the advertisement, and when it has told of it.
    virtual void BeforeShow() {}
    virtual void OnShown(const AdReport&) {}
    void Answer(AdActionResultType result);

    const char* name;
    std::vector<ModuleImplementor*> started;
    std::string advertisingPlacement = "EMPTY_PLACEMENT";
    AdResultCallback pendingCallback;
    bool isShowing = false;

private:
    void Listen(ModuleImplementor& ads);
    void HandleShow(ModuleImplementor& ads, const AdReport& report);
    void HandleHide(ModuleImplementor& ads, const AdReport& report);

    Services services;
    Engine::Listening listening; // the services may outlive it
    AdAnalyticsTracker* tracker = nullptr;
};

// A controller for one kind of implementor.
template <class Implementor> class AdvertisingControllerOf : public AdvertisingController {
public:
    explicit AdvertisingControllerOf(const char* name) : AdvertisingController(name) {}

protected:
    ModuleImplementor* Accept(General::Abstraction::IEventAds& ads) const override {
        return dynamic_cast<Implementor*>(&ads);
    }
};

struct InterstitialController : AdvertisingControllerOf<InterstitialModuleImplementor> {
    InterstitialController() : AdvertisingControllerOf("Interstitial") {}
};

struct RewardedVideoController : AdvertisingControllerOf<RewardedVideoModuleImplementor> {
    RewardedVideoController() : AdvertisingControllerOf("RewardedVideo") {}
};

class BannerController : public AdvertisingControllerOf<BannerModuleImplementor> {
public:
    BannerController() : AdvertisingControllerOf("Banner") {}
    void SetAdvertisingPlacement(const std::string& placement) { advertisingPlacement = placement; }
    // The callback hears whether the banner is up. An empty placement keeps the last one.
    void Show(const std::string& placement, AdResultCallback callback) override;
    void Hide(AdResultCallback callback) override;

protected:
    void OnShown(const AdReport& report) override;

private:
    BannerModuleImplementor* active = nullptr; // until it has been told to hide
};

// Shows the maker's own promotions and counts them by the day. The day starts with the first one.
class CrossPromoController : public AdvertisingControllerOf<CrossPromoModuleImplementor> {
public:
    CrossPromoController() : AdvertisingControllerOf("CrossPromo") {}
    // Forgets the count of a day that is over.
    void UpdateInterstitialDailyData();
    int CountInterstitialShownPerDay() const;

protected:
    ModuleImplementor* FindAvailable(const std::string& placement) override;
    void BeforeShow() override;
    void OnShown(const AdReport& report) override;
};

}
