/*
 * Passes calls on to the static Java class of the plug-in and brings its visibility callback back
 * into the engine. Outgoing calls go through ZkAndroidJavaSingletone, which attaches the thread
 * where needed and boxes the arguments. Incoming ones are wrapped by ZkAndroidJavaCallback and
 * arrive on the plug-in's thread, where InvokeOnChangeVisibleState chooses the thread for the
 * listeners.
 */
#include "platform/device/ZkActivity.h"

#include <array>

#include "engine/core/MainThread.h"
#include "framework/general/debug/CustomDebug.h"
#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::General {

using Activity = ZkAndroidJavaSingletone<ZkActivity>;

// Being hidden is handled through RunParked rather than Post, because a posted task would wait for
// a next frame that may not come while the program is in the background.
void ZkActivity::InvokeOnChangeVisibleState(bool isVisible) {
    isVisible ? Engine::MainThread::Post([] { OnChangeVisibleState(true); })
              : Engine::MainThread::RunParked([] { OnChangeVisibleState(false); });
}

void ZkActivity::ConnectVisibleState() {
    // The time of -1 keeps the call on the plug-in's thread. With 0 it would be posted to the main
    // thread first, and the hidden state would be reported too late.
    Activity::CallStatic("ZkActivitySetCallbackChangeVisibleState",
        ZkAndroidJavaCallback::ProxyCallback(&InvokeOnChangeVisibleState, -1));
}

bool ZkActivity::IsNeedUpdate() { return Activity::CallStatic<bool>("ZkActivityIsNeedToUpdate"); }
void ZkActivity::SetDebugEnable(bool isEnabled) { Activity::CallStatic("ZkActivitySetDebugEnable", isEnabled); }
void ZkActivity::ShowToast(const std::string& text) { Activity::CallStatic("ZkActivityShowToast", text); }

void ZkActivity::ShowPopup(const std::string& title, const std::string& message, bool isCancelable,
    const std::vector<ZkAndroidButtonOnPopup>& buttons, bool isBoldAccept) {
    CustomDebug::Log("ShowPopup " + title + ": " + message);
    // The Java method takes exactly three places, in the order of ButtonIndex: Positive 0,
    // Negative 1, Neutral 2. A place without a button keeps an empty label and a null callback.
    std::vector<std::string> labels(3);
    std::array<Phone::Plugin::Callback, 3> callbacks;
    for (const auto& button : buttons) {
        auto place = static_cast<std::size_t>(button.index);
        // A value cast from outside the enumeration is dropped here. A negative one turns into a
        // huge unsigned number and fails the same test.
        if (place >= labels.size()) continue;
        labels[place] = button.label;
        callbacks[place] = ZkAndroidJavaCallback::ProxyCallback(button.clickCallback, -1);
    }
    Activity::CallStatic("ZkActivityShowPopup", title, message, isCancelable, labels, callbacks[0], callbacks[1],
        callbacks[2], isBoldAccept);
}

bool ZkActivity::IsReferrerInfoValid() { return Activity::CallStatic<bool>("ZkActivityGetIsReferrerInfoValid"); }
std::string ZkActivity::ReferrerScheme() { return Activity::CallStatic<std::string>("ZkActivityGetReferrerScheme"); }
std::string ZkActivity::ReferrerInfo() { return Activity::CallStatic<std::string>("ZkActivityGetReferrerInfo"); }
std::string ZkActivity::ReferrerString() { return Activity::CallStatic<std::string>("ZkActivityGetReferrerString"); }
void ZkActivity::ProcessReferrer() { Activity::CallStatic("ZkActivityProcessReferrer"); }

}
