#include "ui/screens/GuiPopupManager.h"

#include "engine/scene/Scene.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Ref;

DESCRIBED(GuiPopupManager)

void GuiPopupManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(false);
}

bool GuiPopupManager::PressBack() {
    bool isShowing = IsAnyPopupShowing();
    Hide();
    return isShowing;
}

Ref<GuiPopup> GuiPopupManager::Show(GuiPopupType type, Callback callback) {
    popupsQueue.push_back({type, std::move(callback)});
    ShowNext();
    return activePopup;
}

Ref<GuiPopup> GuiPopupManager::ShowNow(GuiPopupType type, Callback callback) {
    popupsQueue.push_front({type, std::move(callback)});
    Hide();
    ShowNext();
    return activePopup;
}

// Nobody can read a popup through the starting picture.
void GuiPopupManager::ShowNext() {
    auto screens = GuiScreenManager::InstanceIfExist();
    if (activePopup || popupsQueue.empty() || (screens && screens->IsLoaderShown())) return;
    Request next = std::move(popupsQueue.front());
    popupsQueue.pop_front();
    activePopup = ObjectCreator::CreateInPlace<GuiPopup>(
        ContentStorage::Instance()->PrefabByType(next.type), &popupRoot->Owner());
    if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(true);
    activePopup->Show(std::move(next.callback)); // may hide it already
}

void GuiPopupManager::Hide(Callback callback, Pace pace) {
    if (!activePopup || isHiding) return;
    isHiding = true;
    activePopup->Hide(
        [=, this, popup = activePopup](EngineUiControl& control) {
            Engine::Destroy(&popup->Owner());
            if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(false);
            activePopup = {};
            isHiding = false;
            if (callback) callback(control);
            ShowNext();
        },
        pace);
}

}
