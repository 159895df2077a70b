#pragma once

#include <deque>

#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Shows one popup at a time. Others wait for their turn, or take the place of the one that is up.
class GuiPopupManager : public Modules::General::SingletonBehaviour<GuiPopupManager> {
public:
    using Callback = EngineUiControl::Callback;

    // Answers the popup that is up when the call returns, which may still be the one before.
    Engine::Ref<GuiPopup> Show(
        GuiPopupType type, bool isImmediately = false, bool forceShow = false, Callback callback = {});
    // Does nothing, and doesn't call back, without a popup or while one is being hidden already.
    void Hide(bool isImmediately = false, Callback callback = {});
    void ShowMessage(const std::string&) {}

    bool IsAnyPopupShowing() const { return static_cast<bool>(activePopup); }
    Engine::Ref<GuiPopup> ActivePopup() const { return activePopup; }
    Engine::Ref<Engine::RectTransform> RootRectTransform() const { return popupRoot.As<Engine::RectTransform>(); }

protected:
    void OnAwake() override;
    void OnEnable() override;

private:
    void Create(GuiPopupType type, bool isImmediately, Callback callback);
    void OnEscapeButtonClicked();

    Engine::Ref<Engine::Canvas> canvas, touchBlockerCanvas;
    Engine::Ref<Engine::Transform> popupRoot;
    Engine::Ref<GuiPopup> activePopup;
    std::deque<GuiPopupType> popupsQueue;
    bool isHiding = false;
    Engine::Action afterHide; // a popup that was forced while another was going

    DESCRIBE(GuiPopupManager, SingletonBehaviour<GuiPopupManager>, canvas, touchBlockerCanvas, popupRoot)
};

}
