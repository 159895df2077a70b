#pragma once

#include "framework/general/abstraction/Advertising.h"

namespace Modules::Advertising {

using General::Abstraction::AdActionResultType;
using General::Abstraction::AdModule;
using General::Abstraction::AdReport;
using General::Abstraction::AdResultCallback;
using General::Abstraction::IAdvertisingService;

// The advertisements of one module that one service brings.
class ModuleImplementor : public General::Abstraction::IEventAds, public Engine::Object {
public:
    IAdvertisingService& Service() const { return service; }
    AdModule Module() const { return module; }

    // Whether one could be shown now; asked afresh before every show.
    virtual bool IsAvailable() = 0;
    // Answers with OnAdShow, and what fills the screen with OnAdHide when it has been closed.
    virtual void Show(const std::string& placement) = 0;

protected:
    ModuleImplementor(IAdvertisingService& service, AdModule module) : service(service), module(module) {}
    Engine::Listening listening;

private:
    IAdvertisingService& service;
    AdModule module;
};

struct InterstitialModuleImplementor : ModuleImplementor {
    explicit InterstitialModuleImplementor(IAdvertisingService& service)
        : ModuleImplementor(service, AdModule::Interstitial) {}
};

struct RewardedVideoModuleImplementor : ModuleImplementor {
    explicit RewardedVideoModuleImplementor(IAdvertisingService& service)
        : ModuleImplementor(service, AdModule::RewardedVideo) {}
};

struct BannerModuleImplementor : ModuleImplementor {
    explicit BannerModuleImplementor(IAdvertisingService& service) : ModuleImplementor(service, AdModule::Banner) {}
    virtual void Hide() = 0;
};

// The maker's advertisements for other games. Everywhere but in their own controller they count as interstitials.
struct CrossPromoModuleImplementor : ModuleImplementor {
    explicit CrossPromoModuleImplementor(IAdvertisingService& service)
        : ModuleImplementor(service, AdModule::Interstitial) {}
};

}
