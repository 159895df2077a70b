#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"

#include "engine/core/Enumeration.h"
#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/scheduling/Scheduler.h"
#include "services/ads/manager/ModuleImplementors.h"

namespace Modules::MoPub {

using namespace Advertising;
using General::Abstraction::IEventAds;

DESCRIBED(MoPubAdvertisingServiceImplementor)

namespace {

// Passes on what the phone tells of one module, on the main thread and in the order of arrival.
template <class Base> class MoPubModule : public Base {
public:
    explicit MoPubModule(IAdvertisingService& service) : Base(service) {
        Pass(ZkMoPubManager::OnAdRequested, this->OnAdRequested);
        Pass(ZkMoPubManager::OnAdRespond, this->OnAdRespond);
        Pass(ZkMoPubManager::OnMoPubAdShow, this->OnAdShow);
        Pass(ZkMoPubManager::OnMoPubAdHide, this->OnAdHide);
        Pass(ZkMoPubManager::OnMoPubAdClick, this->OnAdClick);
        Pass(ZkMoPubManager::OnMoPubAdExpire, this->OnAdExpire);
        ZkMoPubManager::OnImpressionDataReceive +=
            [this](AdModule module, const AdReport& report, const std::string& json, float revenue) {
                if (module == this->Module())
                    Deliver([this, report, json, revenue] {
                        this->Raise(this->OnImpressionDataReceive, report, json, revenue);
                    });
            };
    }
    bool IsAvailable() override { return ZkMoPubManager::IsAvailable(this->Module()); }
    void Show(const std::string&) override {
        // It may have expired since the caller asked, and then the phone tells nothing.
        if (!ZkMoPubManager::Show(this->Module()))
            this->Raise(this->OnAdShow, {{}, AdActionResultType::NotAvailable, "The advertisement has expired."});
    }

private:
    void Pass(ZkMoPubManager::AdEvent& from, const Engine::EventOf<IEventAds, const AdReport&>& to) {
        from += [this, &to](AdModule module, const AdReport& report) {
            if (module == this->Module()) Deliver([&to, report] { ModuleImplementor::Raise(to, report); });
        };
    }
    void Deliver(std::function<void()> action) {
        if (Engine::MainThread::IsCurrent()) return action();
        if (auto scheduler = General::Scheduler::InstanceIfExist())
            scheduler->CallMethodWithDelay(this, std::move(action), 0);
    }
};

struct MoPubBanner : MoPubModule<BannerModuleImplementor> {
    using MoPubModule::MoPubModule;
    void Hide() override { ZkMoPubManager::HideBanner(); }
};

std::shared_ptr<IEventAds> MakeModule(IAdvertisingService& service, AdModule module) {
    switch (module) {
    case AdModule::RewardedVideo: return std::make_shared<MoPubModule<RewardedVideoModuleImplementor>>(service);
    case AdModule::Interstitial: return std::make_shared<MoPubModule<InterstitialModuleImplementor>>(service);
    case AdModule::Banner: return std::make_shared<MoPubBanner>(service);
    default: throw Engine::NotImplementedError("Module " + Engine::NameOf(module) + " not implemented in MoPub");
    }
}

}

MoPubAdvertisingServiceImplementor::MoPubAdvertisingServiceImplementor(std::shared_ptr<const MoPubAbTestKeysData> keys)
    : remoteKeys(std::move(keys)) {
    AddModules(ZkMoPubSettings::Instance()->ModuleInfos());
}

MoPubAdvertisingServiceImplementor::MoPubAdvertisingServiceImplementor(MoPubSettings ownSettings)
    : settings(std::move(ownSettings)) {
    AddModules(settings->moduleInfos);
}

void MoPubAdvertisingServiceImplementor::AddModules(const std::vector<ModuleInfo>& infos) {
    for (const ModuleInfo& info : infos) modules.push_back(MakeModule(*this, info.module));
}

bool MoPubAdvertisingServiceImplementor::Start() {
    if (settings) return ZkMoPubManager::Initialize(*settings);
    return remoteKeys ? ZkMoPubManager::InitializeWithABTestData(remoteKeys) : ZkMoPubManager::Initialize();
}

void MoPubAdvertisingServiceImplementor::Initialize() {
    static const Engine::Callback<void(bool, AdActionResultType, const std::string&)> log =
        [](bool, AdActionResultType result, const std::string& error) {
            General::CustomDebug::LogFormat("User consent status: {0} error: {1}", Engine::NameOf(result), error);
        };
    ZkMoPubManager::OnUserConsentStatusChange -= log;
    ZkMoPubManager::OnUserConsentStatusChange += log;
    Raise(OnServiceInitialized, *this,
        Start() ? General::InitializationStatus::Success : General::InitializationStatus::Failed);
}

}
