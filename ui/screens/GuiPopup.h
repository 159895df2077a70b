#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/controls/EngineUiControl.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// A small window over a screen.
class GuiPopup : public EngineUiControl {
public:
    GuiPopupType PopupType() const { return popupType; }
    void Show(Callback callback = {}, bool isImmediately = false) override;
    void Hide(Callback callback = {}, bool isImmediately = false) override;

    // Hides the popup that is up. `closed` says that the player wanted nothing of it.
    virtual void Close(bool closed, Engine::Action callback = {});
    void SetTouchBlockerEnabled(bool value);

protected:
    void OnEnable() override;
    virtual void CloseButton_OnClick() { Close(true); }

private:
    GuiPopupType popupType = GuiPopupType::None;
    Engine::Ref<Engine::Button> closeButton;
    Engine::Ref<Engine::Image> touchBlocker;
    DESCRIBE(GuiPopup, EngineUiControl, popupType, closeButton, touchBlocker)
};

// Goes away by itself.
class TemporaryPopup : public GuiPopup {
public:
    void Show(Callback callback = {}, bool isImmediately = false) override;
    void Hide(Callback callback = {}, bool isImmediately = false) override;

protected:
    void CloseButton_OnClick() override;

private:
    void CheckClose();
    float closeDelay = 0; // seconds
    bool shouldClose = true;
    DESCRIBE(TemporaryPopup, GuiPopup, closeDelay)
};

// Something turns while the player waits.
class LoadingPopup : public GuiPopup {
protected:
    void OnStart() override;

private:
    Engine::Ref<Engine::Image> loadingImage;
    float animationDuration = 1; // of one turn
    DESCRIBE(LoadingPopup, GuiPopup, loadingImage, animationDuration)
};

}
