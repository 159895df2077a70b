/*
 * Carries calls to the phone's plug-in and turns the numbers and strings it sends back into typed
 * events. Initialize checks consent, flattens the settings into plain lists and JSON, registers
 * the callbacks and then starts the plug-in. Later reports enter through those callbacks and leave
 * through the static events. The state kept on this side is whether consent was specified and the
 * last consent status.
 */
#include "services/ads/mediation/ZkMoPubManager.h"

#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "engine/device/Application.h"
#include "framework/general/debug/CustomDebug.h"
#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"
#include "services/analytics/privacy/UserConsent.h"

namespace Modules::MoPub {

using General::ZkAndroidJavaCallback::ProxyCallback;
using std::string;
using Plugin = General::ZkAndroidJavaSingletone<ZkMoPubManager>;

namespace {

// Says where a callback runs: AtOnce on the phone's calling thread, OnMain on the main thread.
// Handlers of AtOnce events must therefore cope with a foreign thread.
constexpr float AtOnce = -1, OnMain = 0;

// The numbers are cast unchecked, so the plug-in and the enumerations must agree on them.
AdModule Module(int number) { return static_cast<AdModule>(number); }
AdActionResultType Result(int number) { return static_cast<AdActionResultType>(number); }

}

// The event is raised in any case. Malformed JSON is logged and leaves the revenue at zero, and
// listeners still get the raw text.
void ZkMoPubManager::OnImpression(int module, string json, string id) {
    float revenue = 0;
    try {
        const Engine::JsonNode data = Engine::JsonNode::Parse(json);
        const Engine::JsonNode* value = data.FindDeep("publisher_revenue");
        // The revenue may come as a number or as text: both 0.02 and "0.02" give 0.02. A missing
        // field, another type or unreadable text gives zero.
        if (value && (value->IsNumber() || value->IsText())) revenue = Engine::Text::ToFloat(value->Text()).value_or(0);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error("[MoPub] Impression data: " + error.Message());
    }
    OnImpressionDataReceive(Module(module), {id}, json, revenue);
}

void ZkMoPubManager::OnConsentStatusChanged(int number, int result, string error) {
    auto status = static_cast<MoPubConsentStatus>(number);
    // Stored before the event, so that handlers can read the new status. It is atomic because this
    // runs on the phone's thread while others may read it.
    CurrentConsentStatus = status;
    // Only the two refusals count as unavailable; StatusUnknown and StatusPotentialWhitelist pass
    // as available.
    bool isAvailable = status != MoPubConsentStatus::StatusDenied && status != MoPubConsentStatus::StatusDoNotTrack;
    OnUserConsentStatusChange(isAvailable, Result(result), error);
}

void ZkMoPubManager::SetCallbacks() {
    // Reports that name an advertisement and nothing else.
    auto forward = [](const AdEvent& event) {
        // Holds the event by reference after this function has returned, which works because the
        // events are static members.
        return [&event](int module, string id) { event(Module(module), {id}); };
    };
    Plugin::CallStatic("ZkMoPubSetCoreCallbacks", ProxyCallback(&OnImpression, AtOnce),
        ProxyCallback(forward(OnAdRequested), AtOnce),
        ProxyCallback(
            [](int module, int delay, int result, string error, string id) {
                // The delay comes before the result here, but after it in the showing callback
                // below. Both are plain integers, so a swap would compile and mix them up
                // unnoticed.
                OnAdRespond(Module(module), {id, Result(result), error, delay});
            },
            OnMain));
    Plugin::CallStatic("ZkMoPubSetAdCallbacks",
        ProxyCallback(
            [](int module, int result, int delay, string error, string id) {
                OnMoPubAdShow(Module(module), {id, Result(result), error, delay});
            },
            AtOnce),
        ProxyCallback(
            [](int module, int result, string error, string id) {
                OnMoPubAdHide(Module(module), {id, Result(result), error});
            },
            OnMain),
        ProxyCallback(forward(OnMoPubAdClick), AtOnce),
        ProxyCallback(
            [](int module, int delay, string id) {
                // An expiry has no result of its own; Success merely fills the field so that the
                // delay behind it can be given.
                OnMoPubAdExpire(Module(module), {id, AdActionResultType::Success, {}, delay});
            },
            AtOnce));
}

// A refusal counts as specified too: what Initialize needs is an answer, not a yes.
void ZkMoPubManager::SetUserConsent(bool isConsentAvailable) {
    Plugin::CallStatic("ZkMoPubSetUserConsent", isConsentAvailable);
    isConsentSpecified = true;
    General::CustomDebug::LogFormat("[MoPub] Set user consent to {0}", isConsentAvailable);
}

// Needed for its constructor alone, which is given SetUserConsent during static initialization.
// Nothing else here uses the name.
static const Privacy::ConsentReceiver moPubConsent(&ZkMoPubManager::SetUserConsent);

// True means that the start was handed to the plug-in, not that the plug-in has finished or
// succeeded. Without consent or the dialog it logs, asks the program to quit and answers false.
bool ZkMoPubManager::Initialize(const MoPubSettings& settings) {
    if (!isConsentSpecified && !settings.isNeedShowUserConsentDialog) {
        Engine::Log::Error("You should call SetUserConsent method before Initialize!");
        Engine::Application::Quit();
        return false;
    }
    // The modules and ids are parallel lists: entry i of one belongs to entry i of the other, so
    // they must grow together.
    std::vector<std::int32_t> modules;
    std::vector<string> ids, customAdapters;
    int allModules = 0;
    for (const ModuleInfo& info : settings.moduleInfos) {
        modules.push_back(static_cast<int>(info.module));
        ids.push_back(info.moduleId);
        allModules |= static_cast<int>(info.module);
    }
    Engine::JsonNode configuration{Engine::JsonNode::Members()};
    for (const MoPubAdapter& adapter : settings.adapters) {
        // A custom adapter's class name is sent whatever its modules or platform. Its
        // configuration goes along only if it serves at least one configured module and is meant
        // for Android.
        if (adapter.isCustom) customAdapters.push_back(adapter.configurationClassName);
        if (adapter.modules & allModules && adapter.isOnAndroid)
            configuration[adapter.configurationClassName] = adapter.configuration;
    }
    // Comes before the start, so that early reports find their callbacks.
    if (!modules.empty()) SetCallbacks();

    const MoPubBannerSettings& banner = settings.bannerSettings;
    Engine::Log::Information("\tBannerSettings.sizeType: " + Engine::NameOf(banner.sizeType));
    // The arguments are matched by position, so their order must stay that of the plug-in's
    // method. Enumerations and flags travel as integers, and a custom size loses its fraction:
    // 320.9 becomes 320.
    Plugin::CallStatic("ZkMoPubManagerInit", modules, ids, customAdapters, configuration.Write(),
        static_cast<int>(banner.sizeType), static_cast<int>(banner.position),
        static_cast<int>(banner.customBannerSize.x), static_cast<int>(banner.customBannerSize.y),
        int(banner.isNeedUseSafeArea), int(settings.isTestModeActive), int(settings.isNeedShowUserConsentDialog),
        ProxyCallback(&OnConsentStatusChanged, AtOnce), ProxyCallback([] { OnUserConsentWindowShowed(); }, AtOnce));
    return true;
}

// Whatever is neither rewarded video nor interstitial is asked about as a banner; Show chooses in
// the same way.
bool ZkMoPubManager::IsAvailable(AdModule module) {
    return Plugin::CallStatic<bool>(module == AdModule::RewardedVideo ? "ZkMoPubManagerIsVideoAvailable"
            : module == AdModule::Interstitial                        ? "ZkMoPubManagerIsInterstitialAvailable"
                                                                      : "ZkMoPubBannerAvailable");
}

bool ZkMoPubManager::Show(AdModule module) {
    // Asked afresh here because an advertisement may have expired since the caller last checked.
    if (!IsAvailable(module)) return false;
    Plugin::CallStatic(module == AdModule::RewardedVideo ? "ZkMoPubManagerShowVideo"
            : module == AdModule::Interstitial           ? "ZkMoPubManagerShowInterstitial"
                                                         : "ZkMoPubShowBanner");
    return true;
}

void ZkMoPubManager::HideBanner() { Plugin::CallStatic("ZkMoPubHideBanner"); }
string ZkMoPubManager::SDKVersion() { return Plugin::CallStatic<string>("ZkMoPubManagerVersion"); }

}
