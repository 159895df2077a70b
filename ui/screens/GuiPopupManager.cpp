#include "ui/screens/GuiPopupManager.h"

#include "engine/scene/Scene.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/ApplicationEvents.h"

namespace Game {

using Engine::Ref;

DESCRIBED(GuiPopupManager)

void GuiPopupManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(false);
}

void GuiPopupManager::OnEnable() {
    Listen(ApplicationEvents::OnEscapeButtonClicked, &GuiPopupManager::OnEscapeButtonClicked);
}

void GuiPopupManager::OnEscapeButtonClicked() { Hide(); }

void GuiPopupManager::Create(GuiPopupType type, bool isImmediately, Callback callback) {
    activePopup = ObjectCreator::CreateObject<GuiPopup>(
        ContentStorage::Instance()->PrefabByType(type), &popupRoot->Owner(), false, false);
    activePopup->Show(std::move(callback), isImmediately);
    if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(true);
}

Ref<GuiPopup> GuiPopupManager::Show(GuiPopupType type, bool isImmediately, bool forceShow, Callback callback) {
    if (!activePopup) {
        Create(type, isImmediately, std::move(callback));
    } else if (!forceShow) {
        popupsQueue.push_back(type);
    } else {
        auto create = [=, this] { Create(type, isImmediately, callback); };
        if (isHiding)
            afterHide = create;
        else
            Hide(isImmediately, [create](EngineUiControl&) { create(); });
    }
    return activePopup;
}

void GuiPopupManager::Hide(bool isImmediately, Callback callback) {
    if (!activePopup || isHiding) return;
    isHiding = true;
    activePopup->Hide(
        [=, this, popup = activePopup](EngineUiControl& control) {
            Engine::Destroy(&popup->Owner());
            if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(false);
            activePopup = {};
            isHiding = false;
            if (callback) callback(control);
            if (auto next = std::exchange(afterHide, {})) next();
            if (popupsQueue.empty()) return;
            GuiPopupType next = popupsQueue.front();
            popupsQueue.pop_front();
            Show(next, false, true);
        },
        isImmediately);
}

}
