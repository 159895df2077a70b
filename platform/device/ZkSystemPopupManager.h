#pragma once

#include <functional>
#include <string>

namespace Modules::General {

// The phone's own popups, once initialized; before that everything here throws InvalidOperationError. This phone only
// shows the one without buttons: the others are accepted and not shown, and nobody is called back.
class ZkSystemPopupManager {
public:
    using Callback = std::function<void()>;
    static constexpr const char* NoSystemPopupManagerText = "ZkSystemPopupManager: You need to Initialize() it first!";

    static void Initialize();
    static void ShowPopupWithoutButtons(const std::string& title, const std::string& message);
    static void HidePopupWithoutButtons();
    static void ShowPopUp(
        const std::string& title, const std::string& message, const std::string& buttonTitle, Callback onClick);
    static void ShowPopUpWithTwoButtons(const std::string& title, const std::string& message,
        const std::string& firstButtonTitle, const std::string& secondButtonTitle, Callback onFirstClick,
        Callback onSecondClick, bool isVerticalLayout, bool isSecondButtonBold);

    // Keeps a callback under a new name; an empty name for an empty callback.
    static std::string CheckCallback(Callback callback);
    // For the host: calls the callback of this name, once. Other names are ignored.
    static void PopUpManagerCallback(const std::string& name);
};

}
