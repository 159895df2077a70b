/*
 * Keeps a queue of requests and at most one live popup, made from its template when its turn
 * comes. ShowNext is the one place that takes from the queue; it runs after each request, after
 * each popup that has gone and on every Update, so requests held up by a screen change are picked
 * up later. Hide gathers callbacks in whenHidden and answers them together at the end.
 */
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
    // Read before Hide, which may clear activePopup before it returns.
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
    // Queued before Hide, because the end of hiding calls ShowNext, which must find this request
    // at the front.
    popupsQueue.push_front({type, std::move(callback)});
    Hide();
    ShowNext();
    return activePopup;
}

void GuiPopupManager::Update() {
    // A reference to a destroyed object tests false without being empty, and HasRoom would go on
    // taking it for a popup that is up.
    if (!activePopup && !activePopup.IsEmpty()) ForgetPopup(); // somebody else has destroyed it
    ShowNext();
}

void GuiPopupManager::ForgetPopup() {
    if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(false);
    activePopup = {};
    whenHidden = {};
}

bool GuiPopupManager::HasRoom() const {
    auto screens = GuiScreenManager::InstanceIfExist();
    return activePopup.IsEmpty() && !(screens && (screens->IsLoaderShown() || screens->IsChanging()));
}

void GuiPopupManager::ShowNext() {
    if (IsDoomed() || popupsQueue.empty() || !HasRoom()) return;
    Request next = std::move(popupsQueue.front());
    popupsQueue.pop_front();
    // Set before Show is called, so that a request made from a callback finds the place taken and
    // waits.
    activePopup = ObjectCreator::CreateInPlace<GuiPopup>(
        ContentStorage::Instance()->NeededPrefab(next.type), &popupRoot->Owner());
    if (touchBlockerCanvas) touchBlockerCanvas->Owner().SetActive(true);
    activePopup->Show(std::move(next.callback)); // may hide it already
}

void GuiPopupManager::Hide(Callback callback, Pace pace) {
    if (!activePopup) return;
    bool isHiding = whenHidden != nullptr;
    // The list also marks that hiding has begun. A second Hide during the animation only adds its
    // callback; its pace is ignored.
    if (!isHiding) whenHidden = std::make_shared<std::vector<Callback>>();
    if (callback) whenHidden->push_back(std::move(callback));
    if (isHiding) return;
    // The last screen's picture still has the popup in it, and would show it twice.
    auto screens = GuiScreenManager::InstanceIfExist();
    if (screens && screens->IsChanging()) pace = Pace::AtOnce;
    activePopup->Hide(
        [this, self = Ref(this), answers = whenHidden](EngineUiControl& control) {
            Engine::Destroy(&control.Owner());
            // Forgotten before the answers run, so that a callback can show a new popup at once.
            // ForgetPopup drops whenHidden, but answers keeps the list alive. The manager is
            // tested again later, as a callback may have destroyed it.
            if (self) ForgetPopup();
            for (const Callback& answer : *answers) answer(control);
            if (self) ShowNext();
        },
        pace);
}

}
