/*
 * Offers the phone's mediation as an advertising service. The constructors fix the list of
 * modules, and Initialize starts the plug-in through ZkMoPubManager and tells the outcome. After
 * that each module listens to the manager's static events, keeps those of its own kind and raises
 * them again as its own on the main thread. Calls go the other way straight to the manager, so
 * availability is not remembered here.
 */
#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"

#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "engine/core/Type.h"
#include "framework/general/debug/CustomDebug.h"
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
        Pass(ZkMoPubManager::OnImpressionDataReceive, this->OnImpressionDataReceive);
    }
    bool IsAvailable() override { return ZkMoPubManager::IsAvailable(this->Module()); }
    // A successful call raises nothing here, because the phone's own report arrives through Pass.
    // Only a refusal is answered on the spot, so the caller hears of OnAdShow either way.
    void Show(const std::string&) override {
        // It may have expired since the caller asked, and then the phone tells nothing.
        if (!ZkMoPubManager::Show(this->Module()))
            this->Raise(this->OnAdShow, {{}, AdActionResultType::NotAvailable, "The advertisement has expired."});
    }

private:
    // Facts is deduced from both events, so after the module they must carry the same arguments: a
    // report alone for most, and a report, the JSON and the revenue for impressions.
    template <class... Facts> void Pass(
        Engine::EventOf<ZkMoPubManager, AdModule, Facts...>& from, const Engine::EventOf<IEventAds, Facts...>& to) {
        // The phone tells on its own thread, and the module may have gone before the main one hears it.
        this->listening.To(
            from, [self = Engine::Ref(this), own = this->Module(), &to](AdModule module, Facts... facts) {
                if (module != own) return;
                // The facts arrive as references that may end with the phone's call, so copies
                // travel to the main thread. Whether the module still exists is checked there,
                // just before raising, and not when the report arrives.
                Engine::MainThread::Run([self, &to, ... kept = std::decay_t<Facts>(facts)] {
                    if (self) ModuleImplementor::Raise(to, kept...);
                });
            });
    }
};

struct MoPubBanner : MoPubModule<BannerModuleImplementor> {
    using MoPubModule::MoPubModule;
    void Hide() override { ZkMoPubManager::HideBanner(); }
};

// An unknown module throws. As AddModules runs inside the constructors, one such entry in the list
// means that no service comes into being.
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
    // The modules are made from the asset's list here, while the test keys are handed over only in
    // Start.
    AddModules(ZkMoPubSettings::Instance()->ModuleInfos());
}

MoPubAdvertisingServiceImplementor::MoPubAdvertisingServiceImplementor(MoPubSettings ownSettings)
    : settings(std::move(ownSettings)) {
    // Reads the member, since the parameter has been moved from.
    AddModules(settings->moduleInfos);
}

void MoPubAdvertisingServiceImplementor::AddModules(const std::vector<ModuleInfo>& infos) {
    for (const ModuleInfo& info : infos) modules.push_back(MakeModule(*this, info.module));
}

// Own settings win over everything. Test keys come next, and without either the manager uses the
// game's asset.
bool MoPubAdvertisingServiceImplementor::Start() {
    if (settings) return ZkMoPubManager::Initialize(*settings);
    return remoteKeys ? ZkMoPubManager::InitializeWithABTestData(remoteKeys) : ZkMoPubManager::Initialize();
}

void MoPubAdvertisingServiceImplementor::Initialize() {
    // One static callback serves all calls, so taking it off before adding it keeps a repeated
    // Initialize from logging each change twice. It is added before Start, so that a change during
    // the start is logged too.
    static const Engine::Callback<void(bool, AdActionResultType, const std::string&)> log =
        [](bool, AdActionResultType result, const std::string& error) {
            General::CustomDebug::LogFormat("User consent status: {0} error: {1}", Engine::NameOf(result), error);
        };
    ZkMoPubManager::OnUserConsentStatusChange -= log;
    ZkMoPubManager::OnUserConsentStatusChange += log;
    // Start runs while the arguments are evaluated, so listeners hear of the service only after
    // the attempt. It fails when consent was neither set nor left to the dialog.
    Raise(OnServiceInitialized, *this,
        Start() ? General::InitializationStatus::Success : General::InitializationStatus::Failed);
}

}
