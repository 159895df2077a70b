#pragma once

#include "engine/core/Type.h"
#include "engine/device/Reachability.h"
#include "framework/general/start/Services.h"
#include "services/ads/manager/AdvertisingManager.h"
#include "tests/framework/general/LogLines.h"
#include "tests/platform/device/Phone.h"

namespace Modules::Advertising {

using namespace General::Abstraction;

// Writes events down as "name key=value ...".
struct NotedAnalytics : IAnalyticsManager {
    Lines events;
    void SendEvent(const std::string& name, const EventParameters& parameters) override {
        std::string line = name;
        for (const auto& [key, value] : parameters)
            if (key != "session_id") line += " " + key + "=" + value;
        events.push_back(line);
    }
    void SendEvent(const Engine::Type&, const std::string& name, const EventParameters& parameters) override {
        SendEvent(name, parameters);
    }
    DESCRIBE(NotedAnalytics, (IAnalyticsManager))
};

// A network whose advertisements do what the test says.
struct PaperNetwork : IAdvertisingService {
    template <class Base> struct Ads : Base {
        using Base::Base, Base::Raise;
        bool isReady = true;
        std::string shownAt;
        AdActionResultType showResult = AdActionResultType::Success;
        bool isSilent = false; // tells nothing by itself
        bool IsAvailable() override { return isReady; }
        void Show(const std::string& placement) override {
            shownAt = placement;
            if (!isSilent) this->Raise(this->OnAdShow, {"unit", showResult});
        }
        void Close(AdActionResultType result) { this->Raise(this->OnAdHide, {"unit", result}); }
    };
    struct BannerAds : Ads<BannerModuleImplementor> {
        using Ads::Ads;
        bool isUp = false;
        void Show(const std::string& placement) override {
            isUp = true;
            Ads::Show(placement);
        }
        void Hide() override { isUp = false; }
    };

    std::string name = "paper";
    General::InitializationStatus startResult = General::InitializationStatus::Success;
    std::shared_ptr<Ads<InterstitialModuleImplementor>> interstitial =
        std::make_shared<Ads<InterstitialModuleImplementor>>(*this);
    std::shared_ptr<Ads<RewardedVideoModuleImplementor>> video =
        std::make_shared<Ads<RewardedVideoModuleImplementor>>(*this);
    std::shared_ptr<BannerAds> banner = std::make_shared<BannerAds>(*this);
    std::shared_ptr<Ads<CrossPromoModuleImplementor>> crossPromo;

    bool IsSupportedByCurrentPlatform() const override { return true; }
    std::string ServiceName() const override { return name; }
    std::vector<std::shared_ptr<IEventAds>> SupportedAdsModules() const override {
        if (crossPromo) return {crossPromo};
        return {interstitial, video, banner};
    }
    bool IsAsyncInitializationEnabled() const override { return false; }
    void PreInitialize() override {}
    void SetUserConsent(bool) override {}
    void Initialize() override { Raise(OnServiceInitialized, *this, startResult); }
    DESCRIBE(PaperNetwork, ())
};

struct GameFacts : IAdvertisingNecessaryInfo {
    using IAdvertisingNecessaryInfo::Raise;
    bool isDeleted = false;
    int level = 3;
    bool IsPersonalDataDeleted() const override { return isDeleted; }
    int CurrentPlayerLevel() const override { return level; }
};

// A manager with one network, in a world whose clock the test moves.
class AdvertisingTest : public PhoneTest {
protected:
    AdvertisingTest() {
        Engine::DateTime::SetClock([this] { return now; });
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        General::Services::CreateServiceSingleton<IAnalyticsManager>(analytics);
    }
    ~AdvertisingTest() override { Engine::DateTime::SetClock({}); }

    void Start() {
        manager->Initialize({network, crossNetwork}, facts, {data, crossData}, {}, {});
        Engine::Scene::Step(0);
    }
    void Pass(double seconds) { now = now + Engine::TimeSpan::FromSeconds(seconds); }
    // What the callback hears, in order.
    AdResultCallback Hear() {
        return [this](AdActionResultType result) { heard.push_back(Engine::NameOf(result)); };
    }
    Lines Ask(AdModule module, const std::string& placement) {
        heard.clear();
        manager->TryShowAdByModule(module, placement, Hear());
        return heard;
    }

    Engine::DateTime now{2026, 12, 24, 10, 0, 0, 0, Engine::DateTimeKind::Utc};
    std::shared_ptr<NotedAnalytics> analytics = std::make_shared<NotedAnalytics>();
    std::shared_ptr<PaperNetwork> network = std::make_shared<PaperNetwork>(), crossNetwork = [] {
        auto made = std::make_shared<PaperNetwork>();
        made->name = "crosspromo";
        made->crossPromo = std::make_shared<PaperNetwork::Ads<CrossPromoModuleImplementor>>(*made);
        made->crossPromo->isReady = false;
        return made;
    }();
    std::shared_ptr<GameFacts> facts = std::make_shared<GameFacts>();
    std::shared_ptr<DefaultAdvertisingTestData> data = std::make_shared<DefaultAdvertisingTestData>();
    std::shared_ptr<ICrossPromoAdvertisingAbTestData> crossData = std::make_shared<ICrossPromoAdvertisingAbTestData>();
    std::shared_ptr<AdvertisingManager> manager = std::make_shared<AdvertisingManager>();
    Lines heard;
};

}
