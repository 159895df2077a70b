#include "ui/screens/GuiPopup.h"

#include "engine/scene/SceneObject.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/player/statistics/StatsManager.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

DESCRIBED(GuiPopup)
DESCRIBED(TemporaryPopup)
DESCRIBED(LoadingPopup)

static void SendEvent(const char* eventName, GuiPopupType type, EventParameters parameters = {}) {
    parameters.merge(AnalyticsStatistics::CommonParameters());
    parameters.emplace("popup_name", type);
    StatsManager::Instance()->AnalyticsStats().SendGameEvent(eventName, parameters);
}

void GuiPopup::OnEnable() {
    if (closeButton) Listen(closeButton->OnClick, &GuiPopup::CloseButton_OnClick);
}

void GuiPopup::SetTouchBlockerEnabled(bool value) {
    if (touchBlocker) touchBlocker->Owner().SetActive(value);
}

void GuiPopup::Show(Callback callback, bool isImmediately) {
    SetTouchBlockerEnabled(true);
    if (closeButton) closeButton->SetInteractable(false);
    SendEvent("popup_show", popupType);
    EngineUiControl::Show(
        [this, callback](EngineUiControl& control) {
            if (callback) callback(control);
            if (closeButton) closeButton->SetInteractable(true);
        },
        isImmediately);
}

void GuiPopup::Hide(Callback callback, bool isImmediately) {
    EngineUiControl::Hide(
        [this, callback](EngineUiControl& control) {
            if (callback) callback(control);
            SetTouchBlockerEnabled(false);
            Owner().SetActive(false);
        },
        isImmediately);
}

void GuiPopup::Close(bool closed, Engine::Action callback) {
    GuiPopupManager::Instance()->Hide(false, [callback](EngineUiControl&) {
        if (callback) callback();
    });
    SendEvent("popup_click", popupType, {{"popup_close", closed ? "yes" : "no"}});
}

void TemporaryPopup::Show(Callback callback, bool isImmediately) {
    GuiPopup::Show(
        [this, callback](EngineUiControl& control) {
            if (callback) callback(control);
            Modules::General::Scheduler::Instance()->CallMethodWithDelay(
                this, Engine::Bind(this, &TemporaryPopup::CheckClose), closeDelay);
        },
        isImmediately);
}

void TemporaryPopup::CheckClose() {
    if (std::exchange(shouldClose, false)) GuiPopupManager::Instance()->Hide();
}

void TemporaryPopup::Hide(Callback callback, bool isImmediately) {
    shouldClose = false;
    GuiPopup::Hide(std::move(callback), isImmediately);
}

void TemporaryPopup::CloseButton_OnClick() {
    shouldClose = false;
    GuiPopup::CloseButton_OnClick();
}

void LoadingPopup::OnStart() {
    auto& transform = loadingImage->GetTransform();
    Engine::Vector3 start = transform.LocalEuler();
    Engine::Tween::Progress(
        [&transform, start](float t) { transform.SetLocalEuler(start + Engine::Vector3(0, 0, -360 * t)); },
        animationDuration)
        .SetEase(Engine::Ease::Linear)
        .SetLoops(-1)
        .SetTarget(&transform);
}

}
