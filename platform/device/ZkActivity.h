#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Modules::General {

struct ZkAndroidButtonOnPopup {
    enum class ButtonIndex { Positive, Negative, Neutral };
    std::string label;
    std::function<void()> clickCallback; // on the phone's thread
    ButtonIndex index = ButtonIndex::Positive;
};

// What the phone does for the running program: toasts, popups of its own, and word of being shown or hidden.
class ZkActivity {
    static void ConnectVisibleState();

public:
    // The program is shown or hidden. False comes from the phone's thread, at once, while the main thread waits between
    // two frames. True comes on the main thread in the next frame.
    static inline Engine::EventOf<ZkActivity, bool> OnChangeVisibleState{&ConnectVisibleState};

    static bool IsNeedUpdate();
    static void SetDebugEnable(bool isEnabled);
    static void ShowToast(const std::string& text); // an empty one takes the last one away
    // Each button takes the place of its index, the last one wins. Without any the popup stays until the program ends.
    static void ShowPopup(const std::string& title, const std::string& message, bool isCancelable,
        const std::vector<ZkAndroidButtonOnPopup>& buttons, bool isBoldAccept);

    // What the store knows about how the program was found.
    static bool IsReferrerInfoValid();
    static std::string ReferrerScheme();
    static std::string ReferrerInfo();
    static std::string ReferrerString();
    static void ProcessReferrer();

private:
    static void InvokeOnChangeVisibleState(bool isVisible);
};

}
