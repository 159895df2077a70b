#pragma once

#include <deque>

#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Shows one popup at a time; others wait for their turn.
class GuiPopupManager : public Modules::General::SingletonBehaviour<GuiPopupManager> {
public:
    using Callback = EngineUiControl::Callback;

    // Answers the popup that is up when the call returns: perhaps the one before, and none under the starting picture
    // or while one screen turns into the next.
    Engine::Ref<GuiPopup> Show(GuiPopupType type, Callback callback = {});
    // The same for one that can't wait: it takes the place of the popup that is up and comes before those that wait.
    Engine::Ref<GuiPopup> ShowNow(GuiPopupType type, Callback callback = {});
    // Whoever asks while it is going already is answered with the others. Without a popup nobody is.
    void Hide(Callback callback = {}, Pace pace = Pace::Animated);
    // The Back key belongs to the popup that is up; false without one.
    bool PressBack();
    void ShowMessage(const std::string&) {}

    bool IsAnyPopupShowing() const { return static_cast<bool>(activePopup); }
    // Neither another popup nor a picture over the screen keeps people from reading a new one.
    bool HasRoom() const;
    Engine::Ref<GuiPopup> ActivePopup() const { return activePopup; }
    Engine::Ref<Engine::RectTransform> RootRectTransform() const { return popupRoot.As<Engine::RectTransform>(); }

protected:
    void OnAwake() override;
    void Update() override;

private:
    struct Request {
        GuiPopupType type;
        Callback callback;
    };
    void ShowNext();
    void ForgetPopup();

    Engine::Ref<Engine::Canvas> touchBlockerCanvas;
    Engine::Ref<Engine::Transform> popupRoot;
    Engine::Ref<GuiPopup> activePopup;
    std::deque<Request> popupsQueue;
    std::shared_ptr<std::vector<Callback>> whenHidden; // there while the popup is being hidden

    DESCRIBE(GuiPopupManager, SingletonBehaviour<GuiPopupManager>, touchBlockerCanvas, popupRoot)
};

}
