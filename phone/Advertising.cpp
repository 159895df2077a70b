#include "phone/Advertising.h"

#include <atomic>
#include <map>

#include "engine/core/MainThread.h"
#include "phone/Calls.h"
#include "phone/Plugin.h"

namespace Phone::Advertising {

struct Raiser : Engine::EventRaiser<Raiser> {};

namespace {

using std::string;
using Callback = Plugin::Callback;

enum Consent { Unknown = 0, Denied = 1, Consented = 4 };

Callback onConsent, onImpression, onRequested, onAnswered, onShown, onHidden, onClicked, onExpired;
std::atomic<int> consent = Unknown;
std::atomic<int> shown = 0, loaded = 0, inventory = RewardedVideo | Interstitial | Banner;
std::atomic<bool> isBannerShown = false, closesByItself = false;
std::map<int, string> unitIds;

void TellConsent() { Plugin::Answer(onConsent, {consent.load(), int(Success), string()}); }

void Load(int module) {
    Plugin::Answer(onRequested, {module, unitIds[module]});
    if (!(inventory & module))
        return void(Plugin::Answer(onAnswered, {module, 0, int(NotAvailable), string("no fill"), unitIds[module]}));
    loaded |= module;
    Plugin::Answer(onAnswered, {module, 0, int(Success), string(), unitIds[module]});
}

void Show(int module) {
    if (!(loaded & module) || shown)
        return void(Plugin::Answer(onShown, {module, int(Error), 0, string("not loaded"), unitIds[module]}));
    loaded &= ~module;
    shown = module;
    Calls::Note(module == RewardedVideo ? "rewarded video shown" : "interstitial shown");
    Plugin::Answer(onShown, {module, int(Success), 0, string(), unitIds[module]});
    Plugin::Answer(onImpression, {module, string("{\"publisher_revenue\":0}"), unitIds[module]});
    Engine::MainThread::Run([] { Raiser::Raise(OnChanged); });
    if (closesByItself) Engine::MainThread::Post([] { Close(true); });
}

void SetBanner(bool isShown) {
    if (isBannerShown.exchange(isShown) == isShown) return;
    if (isShown)
        Plugin::Answer(onShown, {int(Banner), int(Success), 0, string(), unitIds[Banner]});
    else
        Plugin::Answer(onHidden, {int(Banner), int(Success), string(), unitIds[Banner]});
    Engine::MainThread::Run([] { Raiser::Raise(OnChanged); });
}

const Java::Registration advertisingMethods([] {
    const string name = "ZkMoPubManager";
    Plugin::Offer(name, "ZkMoPubManagerInit",
        [](std::vector<int> modules, std::vector<string> units, std::vector<string>, string, int, int, int, int, int,
            int, int, Callback started, Callback) {
            onConsent = started;
            TellConsent();
            for (std::size_t i = 0; i < modules.size(); i++) unitIds[modules[i]] = i < units.size() ? units[i] : "";
            for (int module : modules) Load(module);
        });
    Plugin::Offer(name, "ZkMoPubSetUserConsent", [](bool isGiven) {
        consent = isGiven ? Consented : Denied;
        TellConsent();
    });
    Plugin::Offer(name, "ZkMoPubSetCoreCallbacks", [](Callback impression, Callback requested, Callback answered) {
        onImpression = impression;
        onRequested = requested;
        onAnswered = answered;
    });
    Plugin::Offer(
        name, "ZkMoPubSetAdCallbacks", [](Callback shownAnswer, Callback hidden, Callback clicked, Callback expired) {
            onShown = shownAnswer;
            onHidden = hidden;
            onClicked = clicked;
            onExpired = expired;
        });
    Plugin::Offer(name, "ZkMoPubManagerIsVideoAvailable", [] { return (loaded & RewardedVideo) != 0; });
    Plugin::Offer(name, "ZkMoPubManagerIsInterstitialAvailable", [] { return (loaded & Interstitial) != 0; });
    Plugin::Offer(name, "ZkMoPubBannerAvailable", [] { return (loaded & Banner) != 0; });
    Plugin::Offer(name, "ZkMoPubManagerVersion", [] { return string("1.0"); });
    Plugin::Offer(name, "ZkMoPubManagerShowVideo", [] { Show(RewardedVideo); });
    Plugin::Offer(name, "ZkMoPubManagerShowInterstitial", [] { Show(Interstitial); });
    Plugin::Offer(name, "ZkMoPubShowBanner", [] { SetBanner(true); });
    Plugin::Offer(name, "ZkMoPubHideBanner", [] { SetBanner(false); });
});

}

int Shown() { return shown; }
bool IsBannerShown() { return isBannerShown; }
void SetInventory(int modules) { inventory = modules; }
void SetClosesByItself(bool value) { closesByItself = value; }

void Close(bool isWatched) {
    int module = shown.exchange(0);
    if (!module) return;
    Calls::Note(isWatched ? "advertisement watched" : "advertisement skipped");
    Plugin::Answer(onHidden, {module, isWatched ? int(Success) : int(Skip), string(), unitIds[module]});
    Raiser::Raise(OnChanged);
    Load(module);
}

}
