#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "phone/Plugin.h"

// What the phone itself shows and feels: popups, toasts, visibility, the network, vibration.
namespace Phone::Activity {

struct Popup {
    std::string title, message;
    bool isCancelable = false;
    std::array<std::string, 3> labels; // positive, negative, neutral; empty for no button
    std::array<Plugin::Callback, 3> callbacks;
};

void ShowPopup(Popup popup);
// The popup on the screen; the next one waits until it is closed.
std::optional<Popup> CurrentPopup();
// Presses the button in this place, or the first with this label; false when there is none.
bool PressButton(int place);
bool PressButton(const std::string& label);
// Takes a cancelable popup away.
void DismissPopup();

// A few words that are seen until they are read. Empty ones take the last ones away.
void ShowToast(const std::string& text);
std::string CurrentToast(); // empty when none is shown

inline Engine::EventOf<struct Raiser> OnPopupChanged;
inline Engine::EventOf<struct Raiser, const std::string&> OnToast;

}
