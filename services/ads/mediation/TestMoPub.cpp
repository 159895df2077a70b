#include "services/ads/mediation/TestMoPub.h"

#include "engine/core/Enumeration.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "services/ads/mediation/ZkMoPubManager.h"

namespace Modules::MoPub {

using Engine::NameOf;
using Engine::Log::Information;
using std::string, std::to_string;
using Manager = ZkMoPubManager;

DESCRIBED(TestMoPub)

static void LogEvent(Manager::AdEvent& event, const char* name, string (*rest)(const AdReport&)) {
    event += [name, rest](AdModule module, const AdReport& report) {
        Information(string(name) + ": AdType = " + NameOf(module) + "; AdId = " + report.adIdentifier + rest(report));
    };
}

void TestMoPub::OnAwake() {
    auto nothing = [](const AdReport&) { return string(); };
    LogEvent(Manager::OnAdRequested, "OnMoPubAdRequested", nothing);
    LogEvent(Manager::OnMoPubAdClick, "OnMoPubAdClick", nothing);
    Manager::OnMoPubAdExpire += [](AdModule module, const AdReport& report) {
        Information("OnMoPubAdExpire: AdType = " + NameOf(module) + "; Delay = " + to_string(report.delay) +
            "; AdId = " + report.adIdentifier + ";");
    };
    LogEvent(Manager::OnMoPubAdHide, "OnMoPubAdHide", [](const AdReport& report) {
        return "; Result = " + NameOf(report.result) + "; Error: " + report.errorDescription + "; ";
    });
    auto all = [](const AdReport& report) {
        return "; Result = " + NameOf(report.result) + "; Error: " + report.errorDescription +
            "; Delay = " + to_string(report.delay);
    };
    LogEvent(Manager::OnAdRespond, "OnMoPubAdRespond", all);
    LogEvent(Manager::OnMoPubAdShow, "OnMoPubAdShow", all);
    Manager::OnImpressionDataReceive += [](AdModule module, const AdReport& report, const string& json, float revenue) {
        Information("OnMoPubImpressionDataReceive: AdType = " + NameOf(module) + "; AdId = " + report.adIdentifier +
            "; Revenue " + Engine::Text::FixedExactly(revenue) + " Json = " + json);
    };
    Manager::OnUserConsentWindowShowed += [] { Information("OnMoPubUserConsentWindowShowed"); };
    Manager::OnUserConsentStatusChange += [](bool isAvailable, AdActionResultType result, const string& error) {
        Information("OnMoPubUserConsentStatusChange: IsConsentAvailable = " + string(isAvailable ? "True" : "False") +
            "; Status: " + NameOf(Manager::CurrentConsentStatus.load()) + "; Result = " + NameOf(result) +
            "; Error: " + error + ";");
    };
}

void TestMoPub::OnDebugGui() {
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    int row = 0;
    auto button = [&](const string& text) {
        Engine::Rect area{
            screen.x * 0.1f, screen.y * (0.03f + 0.07f * static_cast<float>(row++)), screen.x * 0.8f, screen.y * 0.06f};
        return Engine::DebugGui::Button(area, text, {.fontSize = static_cast<int>(screen.y * 0.035f)});
    };
    auto settings = ZkMoPubSettings::Instance();
    int modules = 0;
    for (const ModuleInfo& info : settings->ModuleInfos()) {
        button(NameOf(info.module) + " key = " + info.moduleId);
        modules |= static_cast<int>(info.module);
    }
    button(string("Is Test Mode = ") + (settings->IsTestModeActive() ? "True" : "False"));
    if (button("SetUserConsent")) Manager::SetUserConsent(true);
    if (button("Initialize ")) Manager::Initialize();
    for (const auto& [module, name] : {std::pair(AdModule::Interstitial, "Interstitial"),
             std::pair(AdModule::RewardedVideo, "Video"), std::pair(AdModule::Banner, "Banner")}) {
        if (!(modules & static_cast<int>(module))) continue;
        button(string(name) + " Available == " + (Manager::IsAvailable(module) ? "TRUE" : "FALSE"));
        if (button(string("Show ") + name)) Manager::Show(module);
        if (module == AdModule::Banner && button("Hide Banner")) Manager::HideBanner();
    }
    button("Version == " + Manager::SDKVersion());
}

}
