/*
 * Logs the mediation's events and draws buttons that call the manager directly. OnAwake subscribes
 * to the manager's static events, so reports are logged whether or not a button here caused them.
 * OnDebugGui rebuilds its column at each call from the current settings and the phone's answers.
 * Buttons whose result is ignored serve only as labels.
 */
#include "services/ads/mediation/TestMoPub.h"

#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "engine/ui/DebugGui.h"
#include "services/ads/mediation/ZkMoPubManager.h"

namespace Modules::MoPub {

using Engine::NameOf;
using Engine::Log::Information;
using std::string, std::to_string;
using Manager = ZkMoPubManager;

DESCRIBED(TestMoPub)

static void LogEvent(Manager::AdEvent& event, const char* name, string (*rest)(const AdReport&)) {
    // Only the pointer to the name is kept, so the name must outlive the subscription, as string
    // literals do. The lambdas given as rest must capture nothing, or they would not convert to a
    // plain function pointer.
    event += [name, rest](AdModule module, const AdReport& report) {
        Information(string(name) + ": AdType = " + NameOf(module) + "; AdId = " + report.adIdentifier + rest(report));
    };
}

void TestMoPub::OnAwake() {
    auto nothing = [](const AdReport&) { return string(); };
    LogEvent(Manager::OnAdRequested, "OnMoPubAdRequested", nothing);
    LogEvent(Manager::OnMoPubAdClick, "OnMoPubAdClick", nothing);
    // Written out because the delay stands before the identifier here, while LogEvent puts the
    // identifier first.
    Manager::OnMoPubAdExpire += [](AdModule module, const AdReport& report) {
        Information("OnMoPubAdExpire: AdType = " + NameOf(module) + "; Delay = " + to_string(report.delay) +
            "; AdId = " + report.adIdentifier + ";");
    };
    // Leaves out the delay, which the manager does not fill in for a hiding.
    LogEvent(Manager::OnMoPubAdHide, "OnMoPubAdHide", [](const AdReport& report) {
        return "; Result = " + NameOf(report.result) + "; Error: " + report.errorDescription + "; ";
    });
    auto all = [](const AdReport& report) {
        return "; Result = " + NameOf(report.result) + "; Error: " + report.errorDescription +
            "; Delay = " + to_string(report.delay);
    };
    LogEvent(Manager::OnAdRespond, "OnMoPubAdRespond", all);
    LogEvent(Manager::OnMoPubAdShow, "OnMoPubAdShow", all);
    // This event also carries the JSON and the revenue, so it does not fit LogEvent.
    Manager::OnImpressionDataReceive += [](AdModule module, const AdReport& report, const string& json, float revenue) {
        Information("OnMoPubImpressionDataReceive: AdType = " + NameOf(module) + "; AdId = " + report.adIdentifier +
            "; Revenue " + Engine::Text::FixedExactly(revenue) + " Json = " + json);
    };
    Manager::OnUserConsentWindowShowed += [] { Information("OnMoPubUserConsentWindowShowed"); };
    // The manager stores the new status before it raises this event, so the status read here is
    // the one just reported or a newer one.
    Manager::OnUserConsentStatusChange += [](bool isAvailable, AdActionResultType result, const string& error) {
        Information("OnMoPubUserConsentStatusChange: IsConsentAvailable = " + string(isAvailable ? "True" : "False") +
            "; Status: " + NameOf(Manager::CurrentConsentStatus.load()) + "; Result = " + NameOf(result) +
            "; Error: " + error + ";");
    };
}

void TestMoPub::OnDebugGui() {
    Engine::DebugGui::Column column{0.03f, 0.06f, 0.07f};
    auto settings = ZkMoPubSettings::Instance();
    // Collects the configured modules as bits, so that the loop below offers buttons only for
    // those in the settings.
    int modules = 0;
    for (const ModuleInfo& info : settings->ModuleInfos()) {
        column.Button(NameOf(info.module) + " key = " + info.moduleId);
        modules |= static_cast<int>(info.module);
    }
    column.Button(string("Is Test Mode = ") + (settings->IsTestModeActive() ? "True" : "False"));
    // Stands above Initialize because that call quits the program when consent is missing and the
    // settings do not ask for the dialog.
    if (column.Button("SetUserConsent")) Manager::SetUserConsent(true);
    if (column.Button("Initialize ")) Manager::Initialize();
    for (const auto& [module, name] : {std::pair(AdModule::Interstitial, "Interstitial"),
             std::pair(AdModule::RewardedVideo, "Video"), std::pair(AdModule::Banner, "Banner")}) {
        if (!(modules & static_cast<int>(module))) continue;
        column.Button(string(name) + " Available == " + (Manager::IsAvailable(module) ? "TRUE" : "FALSE"));
        // The answer of Show is dropped: with nothing to show, the press has no effect and no
        // event follows.
        if (column.Button(string("Show ") + name)) Manager::Show(module);
        // The left side is tested first, so the button is made only for the banner.
        if (module == AdModule::Banner && column.Button("Hide Banner")) Manager::HideBanner();
    }
    column.Button("Version == " + Manager::SDKVersion());
}

}
