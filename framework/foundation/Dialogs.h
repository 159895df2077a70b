#pragma once

#include <functional>
#include <memory>
#include <string>

// The phone's own dialogs. They need the foundation to be started.
namespace Halvex {

enum class AlertDialogButtons { Ok, OkCancal, YesNo, YesNoCancel };
enum class AlertDialogResult { None = 0, Ok = 1, Yes = 1, No = 2, Cancel = 3 };

class AlertDialog {
public:
    using Delegate = std::function<void(AlertDialogResult)>;
    virtual ~AlertDialog() = default;
    // The phone's own alert, unless there is another one in its place; without one it is the phone's again.
    static AlertDialog& Instance();
    static void SetInstance(std::shared_ptr<AlertDialog> value) { instance = std::move(value); }

    static bool Supported() { return Instance().SupportedImpl(); }
    // The answer comes later, on the phone's thread.
    static void Show(const std::string& title, const std::string& text, AlertDialogButtons buttons, Delegate callback) {
        Instance().ShowImpl(title, text, buttons, std::move(callback));
    }
    static void Show(const std::string& text, AlertDialogButtons buttons, Delegate callback) {
        Show("", text, buttons, std::move(callback));
    }

protected:
    virtual bool SupportedImpl() const = 0;
    virtual void ShowImpl(
        const std::string& title, const std::string& text, AlertDialogButtons buttons, Delegate callback) = 0;

private:
    static inline std::shared_ptr<AlertDialog> instance;
};

// Stands in on devices that can't show alerts: the answer is None, at once.
class AlertDialog_Dummy : public AlertDialog {
protected:
    bool SupportedImpl() const override { return false; }
    void ShowImpl(const std::string&, const std::string&, AlertDialogButtons, Delegate callback) override {
        if (callback) callback(AlertDialogResult::None);
    }
};

// This phone has no dialog that asks for a rating.
namespace RateDialog {

bool Supported();
void Show();

}

}
