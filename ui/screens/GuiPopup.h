#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/controls/EngineUiControl.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// What the player wanted of a popup that is closed: what it offers, or nothing.
enum class PopupAnswer { Accepted, Refused };

// A small window over a screen.
class GuiPopup : public EngineUiControl {
public:
    static inline Engine::EventOf<GuiPopup, GuiPopupType> OnShown;
    // Raised by Close only: whoever presses Back, or hides a popup otherwise, hasn't answered it.
    static inline Engine::EventOf<GuiPopup, GuiPopupType, PopupAnswer> OnAnswered;

    GuiPopupType PopupType() const { return popupType; }
    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;

    // Hides the popup that is up.
    virtual void Close(PopupAnswer answer, Engine::Action callback = {});
    void SetTouchBlockerEnabled(bool value);

protected:
    void OnEnable() override;
    virtual void CloseButton_OnClick() { Close(PopupAnswer::Refused); }

    Engine::Ref<Engine::Button> closeButton;

private:
    void SetAnswerable(bool value);

    GuiPopupType popupType = GuiPopupType::None;
    Engine::Ref<Engine::Image> touchBlocker;
    DESCRIBE(GuiPopup, EngineUiControl, popupType, closeButton, touchBlocker)
};

// A popup that goes away by itself.
class TemporaryPopup : public GuiPopup {
public:
    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;

private:
    void CheckClose();
    float closeDelay = 0; // seconds
    bool shouldClose = true;
    DESCRIBE(TemporaryPopup, GuiPopup, closeDelay)
};

// A popup in which something turns while the player waits.
class LoadingPopup : public GuiPopup {
protected:
    void OnStart() override;

private:
    Engine::Ref<Engine::Image> loadingImage;
    float animationDuration = 1; // seconds that one turn takes
    DESCRIBE(LoadingPopup, GuiPopup, loadingImage, animationDuration)
};

// A popup that tells one listener when it has gone.
class PopupWithActionOnClose : public GuiPopup {
public:
    void SetCloseCallback(Engine::Action value) { onCloseAction = std::move(value); }
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override {
        GuiPopup::Hide(
            [this, callback](EngineUiControl& control) {
                if (callback) callback(control);
                if (auto action = std::exchange(onCloseAction, {})) action();
            },
            pace);
    }

private:
    Engine::Action onCloseAction;
    DESCRIBE(PopupWithActionOnClose, GuiPopup)
};

}
