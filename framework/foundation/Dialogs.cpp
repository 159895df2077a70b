#include "framework/foundation/Dialogs.h"

#include "framework/foundation/HalvexFoundation.h"
#include "phone/Java.h"

namespace Halvex {

namespace {

class AlertDialog_Android : public AlertDialog {
protected:
    bool SupportedImpl() const override { return true; }
    void ShowImpl(
        const std::string& title, const std::string& text, AlertDialogButtons buttons, Delegate callback) override {
        auto listener = std::make_shared<Phone::JavaProxy>("org.halvex.foundation.dialogs.AlertDialogCallback",
            [callback](const std::string&, const Phone::JavaValues& arguments) {
                const auto* result = arguments.empty() ? nullptr : std::get_if<std::int32_t>(&arguments[0]);
                if (callback) callback(result ? static_cast<AlertDialogResult>(*result) : AlertDialogResult::None);
                return Phone::JavaValue();
            });
        Phone::JavaClass("org.halvex.foundation.dialogs.AlertDialog")
            .CallStatic("show", {title, text, static_cast<int>(buttons), listener});
    }
};

}

AlertDialog& AlertDialog::Instance() {
    HalvexFoundation::AssertStarted();
    if (!instance) instance = std::make_shared<AlertDialog_Android>();
    return *instance;
}

bool RateDialog::Supported() {
    HalvexFoundation::AssertStarted();
    return false;
}
void RateDialog::Show() { HalvexFoundation::AssertStarted(); }

}
