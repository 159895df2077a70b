#pragma once

#include "ui/screens/GuiPopup.h"

namespace Game {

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
