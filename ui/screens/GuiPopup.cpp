/*
 * Takes popups from showing to hiding and lets them be answered only between the two animations.
 * Closing goes through GuiPopupManager, which calls Hide on the popup that is up, destroys it and
 * shows the next in the queue. The derived popups build on this: one closes after a delay, and
 * another keeps a picture turning.
 */
#include "ui/screens/GuiPopup.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "framework/general/scheduling/Scheduler.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

DESCRIBED(GuiPopup)
DESCRIBED(TemporaryPopup)
DESCRIBED(LoadingPopup)
DESCRIBED(PopupWithActionOnClose)

void GuiPopup::OnEnable() {
    // Without a close button, a tap around the popup isn't listened to either.
    if (!closeButton) return;
    Listen(closeButton->OnClick, &GuiPopup::CloseButton_OnClick);
    // What lies around the popup may be a button, too, and does the same.
    if (auto around = touchBlocker ? touchBlocker->GetComponent<Engine::Button>() : Engine::Ref<Engine::Button>())
        Listen(around->OnClick, [this] {
            // A tap around counts only while the close button itself could be pressed, so it can't
            // answer a popup that is still moving.
            if (closeButton->CanInteract()) CloseButton_OnClick();
        });
}

void GuiPopup::SetTouchBlockerEnabled(bool value) {
    if (touchBlocker) touchBlocker->Owner().SetActive(value);
}

// A popup is answered only while it stands still: not before people have seen it, and once.
void GuiPopup::SetAnswerable(bool value) { Owner().NeedComponent<Engine::CanvasGroup>()->SetInteractable(value); }

void GuiPopup::Show(Callback callback) {
    SetTouchBlockerEnabled(true);
    SetAnswerable(false);
    // Listeners hear of the popup before its animation starts, while it can't be answered yet.
    OnShown(popupType);
    EngineUiControl::Show([this, callback](EngineUiControl& control) {
        SetAnswerable(true);
        if (callback) callback(control);
    });
}

void GuiPopup::Hide(Callback callback, Pace pace) {
    SetAnswerable(false);
    EngineUiControl::Hide(
        [this, callback](EngineUiControl& control) {
            if (callback) callback(control);
            SetTouchBlockerEnabled(false);
            Owner().SetActive(false);
        },
        pace);
}

void GuiPopup::Close(PopupAnswer answer, Engine::Action callback) {
    GuiPopupManager::Instance()->Hide([callback](EngineUiControl&) {
        if (callback) callback();
    });
    // Raised once hiding has been asked for, whereas the callback waits until the popup has gone.
    OnAnswered(popupType, answer);
}

void TemporaryPopup::Show(Callback callback) {
    GuiPopup::Show([this, callback](EngineUiControl& control) {
        if (callback) callback(control);
        // The delay starts when the show animation has ended, so a closeDelay of 3 leaves the
        // popup standing still for three seconds.
        Modules::General::Scheduler::Instance()->CallMethodWithDelay(
            this, Engine::Bind(this, &TemporaryPopup::CheckClose), closeDelay);
    });
}

void TemporaryPopup::CheckClose() {
    // The flag is taken down as it is read, and Hide takes it down too, so a delayed call that
    // comes after the popup was closed by hand doesn't hide the one that followed it.
    if (std::exchange(shouldClose, false)) GuiPopupManager::Instance()->Hide();
}

void TemporaryPopup::Hide(Callback callback, Pace pace) {
    shouldClose = false;
    GuiPopup::Hide(std::move(callback), pace);
}

void LoadingPopup::OnStart() {
    auto& transform = loadingImage->GetTransform();
    Engine::Vector3 start = transform.LocalEuler();
    // Each turn adds 0 to 360 degrees to the starting angle. From 30 it ends at 390, which looks
    // the same as 30, so the endless loop shows no jump.
    Engine::Tween::Progress(
        [&transform, start](float t) { transform.SetLocalEuler(start + Engine::Vector3(0, 0, 360 * t)); },
        animationDuration)
        .SetEase(Engine::Ease::Linear)
        .SetLoops(-1)
        .SetTarget(&transform);
}

}
