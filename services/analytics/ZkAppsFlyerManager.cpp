#include "services/analytics/ZkAppsFlyerManager.h"

#include <atomic>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "framework/container/http/HttpClient.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/settings/Deployment.h"
#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"
#include "services/analytics/privacy/UserConsent.h"

namespace Modules::Analytics {

namespace CustomDebug = General::CustomDebug;
using General::InitializationStatus;

DESCRIBED(AppsFlyerAnalyticsServiceImplementor)

namespace PluginClasses {
struct ZkAppsFlyerManager {};
}
using Plugin = General::ZkAndroidJavaSingletone<PluginClasses::ZkAppsFlyerManager>;

namespace ZkAppsFlyerManager {

struct Raiser : Engine::EventRaiser<Raiser> {};

static constexpr const char* DefaultCampaignName = "VevuzudErove";
static std::atomic<bool> isInitializationStarted = false, isConsentSpecified = false;
static std::mutex lock;
static std::string campaignName;
static const Engine::TaskSource<InitializationStatus> start;

bool IsInitializationStarted() { return isInitializationStarted; }
Engine::Task<InitializationStatus> Started() { return start.GetTask(); }

void SetUserConsent(bool isConsentAvailable) {
    CustomDebug::LogFormat("[AppsFlyer] Requested set user consent to {0}", isConsentAvailable);
    Plugin::CallStatic("ZkAppsFlyerSetUserConsent", isConsentAvailable);
    isConsentSpecified = true;
    CustomDebug::LogFormat("[AppsFlyer] Set user consent to {0}", isConsentAvailable);
}

static const Privacy::ConsentReceiver appsFlyerConsent(&SetUserConsent);

static void OnStarted(int result, const std::string& description) {
    auto status = static_cast<InitializationStatus>(result);
    if (status == InitializationStatus::None)
        Engine::Log::Error("AppsFlyer initialization status " + General::ToText(status) + ". Something went wrong.");
    if (status == InitializationStatus::Failed) Engine::Log::Error("AppsFlyer initialization fail " + description);
    if (status == InitializationStatus::Warning)
        Engine::Log::Warning("AppsFlyer initialization warning " + description);
    start.TrySet(status);
    Raiser::Raise(OnAppsFlyerInit, status);
}

static void OnCampaign(const std::string& name) {
    {
        std::lock_guard guard(lock);
        campaignName = name.empty() ? DefaultCampaignName : name;
    }
    Raiser::Raise(OnConversionDataReceived);
}

void Initialize(const std::string& deviceId) {
    if (isInitializationStarted.exchange(true)) return;
    if (!isConsentSpecified) {
        Engine::Log::Error("You should call SetUserConsent method before Initialize!");
        return Engine::Application::Quit();
    }
    Plugin::CallStatic("ZkAppsFlyerInit", General::Deployment::Get("appsflyer.key"), Privacy::TellIdentifier(deviceId),
        CustomDebug::Enable(), General::ZkAndroidJavaCallback::ProxyCallback(&OnStarted, -1),
        General::ZkAndroidJavaCallback::ProxyCallback(&OnCampaign, -1));
}

void LogRichEvent(const std::string& eventName, const EventParameters& parameters) {
    std::vector<std::string> keys, values;
    for (const auto& [key, value] : parameters) {
        keys.push_back(key);
        values.push_back(value);
    }
    Plugin::CallStatic("ZkAppsFlyerLogRichEvent", eventName, static_cast<int>(keys.size()), keys, values);
}
void LogEvent(const std::string& eventName, const std::string& value) {
    LogRichEvent(eventName, {{"af_param_1", value}});
}
std::string GetAppsFlyerUID() { return Plugin::CallStatic<std::string>("ZkAppsFlyerGetUserID"); }
void SetCustomerUserId(const std::string& customerUserId) {
    Plugin::CallStatic("ZkAppsFlyerSetCustomerUserId", customerUserId);
}

std::string GetCampaignName() {
    {
        std::lock_guard guard(lock);
        if (!campaignName.empty()) return campaignName;
    }
    std::string answer = Plugin::CallStatic<std::string>("ZkAppsFlyerGetCampaignName");
    std::lock_guard guard(lock);
    if (campaignName.empty()) campaignName = answer; // else it has become known meanwhile
    return campaignName;
}

static void SendLink(const char* setting, const std::string& appId, const LinkParameters& parameters,
    std::function<void(bool)> callback) {
    if (!callback) callback = [](bool) {};
    std::string endpoint = General::Deployment::GetSecureAddress(setting, "The attribution of promoted games");
    if (endpoint.empty()) return callback(false);
    auto request = Halvex::Http::EngineHttpClient(endpoint).Get("/" + Engine::Encoding::ToAddressPart(appId));
    for (const auto& [key, value] : parameters)
        if (!value.empty()) request->SetParameter(key, value);
    request->SendAsync().OnMain([callback](const Engine::Task<Halvex::Http::HttpResponse>& sent) {
        callback(sent.HasSucceeded() && sent.Result().responseCode == Halvex::Http::HttpResponseCode::Ok);
    });
}
void TrackCrossPromoImpression(
    const std::string& appId, const LinkParameters& parameters, std::function<void(bool)> callback) {
    SendLink("appsflyer.impression", appId, parameters, std::move(callback));
}
void TrackCrossPromoClick(
    const std::string& appId, const LinkParameters& parameters, std::function<void(bool)> callback) {
    SendLink("appsflyer.click", appId, parameters, std::move(callback));
}

}

void AppsFlyerAnalyticsServiceImplementor::Initialize() {
    ZkAppsFlyerManager::Initialize(deviceId);
    Engine::Callback<void(const Engine::Task<InitializationStatus>&)> report([this](const auto& started) {
        bool isUnknown = started.Result() == InitializationStatus::None;
        Raise(OnServiceInitialized, *this, isUnknown ? InitializationStatus::Failed : started.Result());
    });
    ZkAppsFlyerManager::Started().OnMain(std::move(report).While(life));
}

void AppsFlyerAnalyticsServiceImplementor::SendEvent(
    const std::string& eventName, const General::Abstraction::EventParameters& parameters) {
    events.Post([=] { ZkAppsFlyerManager::LogRichEvent(eventName, parameters); });
}

}
