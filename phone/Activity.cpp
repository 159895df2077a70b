#include "phone/Activity.h"

#include <deque>
#include <mutex>

#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/device/Reachability.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "phone/Calls.h"
#include "phone/Pictures.h"

namespace Phone::Activity {

struct Raiser : Engine::EventRaiser<Raiser> {};

namespace {

// Until a toast is seen, and until each of its letters is read.
constexpr float SecondsToNotice = 1.5f, SecondsPerLetter = 0.1f;

std::mutex lock;
std::deque<Popup> popups;
std::string toast;
float toastEnd = 0;
Plugin::Callback visibilityCallback, reachabilityCallback;

// The game hears of a change on the plug-in's thread; being hidden is handled there before the program goes on leaving.
void TellVisible(bool isVisible) {
    if (!visibilityCallback) return;
    Plugin::Answer(visibilityCallback, {isVisible});
    if (!isVisible) Plugin::Flush();
}

int NetworkStatus() { return static_cast<int>(Engine::Reachability::Current()); }

void TellNetwork() {
    static int told = -1;
    if (int status = NetworkStatus(); status != std::exchange(told, status))
        Plugin::Answer(reachabilityCallback, {status});
}

// The network comes and goes without a word, so it is looked at once a second.
void WatchNetwork() {
    static float next = 0;
    if (!reachabilityCallback || Engine::Time::Realtime() < next) return;
    next = Engine::Time::Realtime() + 1;
    TellNetwork();
}

const Java::Registration activityMethods([] {
    using std::string;
    Engine::Lifecycle::OnVisibilityChanged += &TellVisible;
    Plugin::Offer("ZkActivity", "ZkActivityIsNeedToUpdate", [] { return false; });
    Plugin::Offer("ZkActivity", "ZkActivitySetCallbackChangeVisibleState",
        [](Plugin::Callback callback) { visibilityCallback = callback; });
    Plugin::Offer("ZkActivity", "ZkActivitySetDebugEnable", [](bool) {});
    Plugin::Offer("ZkActivity", "ZkActivityShowToast", [](string text) { ShowToast(text); });
    Plugin::Offer("ZkActivity", "ZkActivityShowPopup",
        [](string title, string message, bool isCancelable, std::vector<string> labels, Plugin::Callback positive,
            Plugin::Callback negative, Plugin::Callback neutral, bool) {
            labels.resize(3);
            ShowPopup({title, message, isCancelable, {labels[0], labels[1], labels[2]}, {positive, negative, neutral}});
        });
    Plugin::Offer("ZkActivity", "ZkActivityGetIsReferrerInfoValid", [] { return false; });
    for (const char* name : {"ZkActivityGetReferrerScheme", "ZkActivityGetReferrerInfo", "ZkActivityGetReferrerString"})
        Plugin::Offer("ZkActivity", name, [] { return string(); });
    Plugin::Offer("ZkActivity", "ZkActivityProcessReferrer", [] {});

    Plugin::Offer("ZkNetworkReachability", "ZkNetworkReachabilityInit",
        [](Plugin::Callback callback) { reachabilityCallback = callback; });
    Plugin::Offer("ZkNetworkReachability", "ZkNetworkReachabilityNetworkStatus", &NetworkStatus);
    Engine::Reachability::OnPretended += &TellNetwork;
    Engine::Scene::OnInput += &WatchNetwork;

    // The picture shown while the program starts is a square with its drawing in the middle third. It fills a screen
    // that has room for that, in mode 2, and is seen whole on others, in mode 1.
    Plugin::Offer("Utilities", "UtilitiesGetMetaDataInt", [](const string& name) {
        Engine::Vector2 screen = Engine::Application::ScreenSize();
        bool hasRoom = screen.y > screen.x && screen.y < 2.5f * screen.x;
        return name != "splash-mode" ? 0 : hasRoom ? 2 : 1;
    });
    Plugin::Offer("Utilities", "UtilitiesGetAmazonAdvertisingId", [] { return string(); });

    Plugin::Offer("ZkVibrationManager", "ZkVibrationManagerPlayVibration", [](std::int64_t, int, bool) {});

    Plugin::Offer("ZkSharingManager", "ZkSharingManagerInit", [] {});
    auto share = [](Plugin::Callback done, Plugin::Callback opened) {
        Plugin::Answer(opened, {true});
        Plugin::Answer(done, {string()});
    };
    Plugin::Offer("ZkSharingManager", "ZkSharingManagerShare",
        [share](Plugin::Callback done, Plugin::Callback opened, Plugin::Callback, Engine::Bytes, string) {
            share(done, opened);
        });
    Plugin::Offer("ZkSharingManager", "ZkSharingManagerShare",
        [share](Plugin::Callback done, Plugin::Callback opened, Plugin::Callback dismissed, string, string,
            Engine::Bytes image) { share(Keep(image, {}, ".png").empty() ? dismissed : done, opened); });
    Plugin::Offer(
        "ZkSharingManager", "ZkSharingOpenInstagramLink", [](string link) { Engine::Application::OpenAddress(link); });
});

}

void ShowPopup(Popup popup) {
    {
        std::lock_guard guard(lock);
        popups.push_back(std::move(popup));
        if (popups.size() > 1) return; // it waits
    }
    Engine::MainThread::Run([] { Raiser::Raise(OnPopupChanged); });
}

void ShowToast(const std::string& text) {
    {
        std::lock_guard guard(lock);
        toast = text;
        toastEnd = Engine::Time::UnscaledNow() + SecondsToNotice + SecondsPerLetter * float(text.size());
    }
    Engine::MainThread::Run([text] { Raiser::Raise(OnToast, text); });
}

std::optional<Popup> CurrentPopup() {
    std::lock_guard guard(lock);
    return popups.empty() ? std::nullopt : std::optional(popups.front());
}

static void ClosePopup() {
    {
        std::lock_guard guard(lock);
        popups.pop_front();
    }
    Raiser::Raise(OnPopupChanged);
}

bool PressButton(int place) {
    auto popup = CurrentPopup();
    if (!popup || popup->labels[place].empty()) return false;
    Calls::Note("button \"" + popup->labels[place] + "\"");
    ClosePopup();
    Plugin::Answer(popup->callbacks[place], {});
    return true;
}

bool PressButton(const std::string& label) {
    auto popup = CurrentPopup();
    for (int place : {0, 1, 2})
        if (popup && popup->labels[place] == label) return PressButton(place);
    return false;
}

void DismissPopup() {
    if (auto popup = CurrentPopup(); popup && popup->isCancelable) ClosePopup();
}

std::string CurrentToast() {
    std::lock_guard guard(lock);
    return Engine::Time::UnscaledNow() < toastEnd ? toast : "";
}

}
