#pragma once

#include <functional>
#include <string>

// The phone's own dialogs. They need the foundation to be started.
namespace Halvex {

enum class AlertDialogButtons { Ok, OkCancal, YesNo, YesNoCancel };
enum class AlertDialogResult { None = 0, Ok = 1, Yes = 1, No = 2, Cancel = 3 };

namespace AlertDialog {

using Delegate = std::function<void(AlertDialogResult)>;
bool Supported();
// The answer comes later, on the phone's thread.
void Show(const std::string& title, const std::string& text, AlertDialogButtons buttons, Delegate callback);
inline void Show(const std::string& text, AlertDialogButtons buttons, Delegate callback) {
    Show("", text, buttons, std::move(callback));
}

}

// This phone has no dialog that asks for a rating.
namespace RateDialog {

bool Supported();
void Show();

}

}
