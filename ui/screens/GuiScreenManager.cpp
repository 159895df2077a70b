/*
 * Opens and closes screens, keeps the list of those that are open, and can hide a change behind
 * the transaction screen. Close lowers the cover, hides the chosen screen, runs the callback and
 * then destroys the screen; Show creates a screen and lifts the cover again. A change is therefore
 * a Hide whose callback calls Show. The loader is separate: it goes up in OnAwake and stays until
 * DestroyLoaderScreen.
 */
#include "ui/screens/GuiScreenManager.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "engine/scene/Scene.h"
#include "framework/general/abstraction/Advertising.h"
#include "framework/general/start/Services.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Ref;
using Modules::General::Abstraction::AdModule;

DESCRIBED(GuiScreenManager)

static bool KeepsBannerAway(GuiScreenType type) {
    return type == GuiScreenType::Gallery || type == GuiScreenType::Settings;
}

// The screen's name is the key of the lock, so Gallery and Settings each hold their own and one
// doesn't release the other's.
void GuiScreenManager::SetBannerLocked(GuiScreenType type, bool isLocked) {
    auto advertising = Modules::General::Services::AdvertisingManager();
    if (!advertising) return;
    if (isLocked)
        advertising->LockAd(AdModule::Banner, Engine::NameOf(type));
    else
        advertising->UnlockAd(AdModule::Banner, Engine::NameOf(type));
}

void GuiScreenManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    auto storage = ContentStorage::Instance();
    // Without storage or template transactionScreen stays empty, and covered transitions then run
    // with no cover.
    if (auto prefab = storage ? storage->PrefabByType(GuiScreenType::TransactionScreen) : Ref<Engine::SceneObject>())
        transactionScreen = ObjectCreator::CreateObject<TransactionScreen>(prefab, &Owner());
    if (auto prefab = Engine::Resources::Load<Engine::SceneObject>("Prefabs/Screens/LoaderScreen")) {
        loaderScreen = ObjectCreator::CreateObject<LoaderScreen>(prefab, &Owner());
        // Bound before Show, so that no hiding of the loader can go unheard.
        loaderScreen->OnLoaderHide += Engine::Bind(this, &GuiScreenManager::OnLoaderHide);
        loaderScreen->Show();
    }
}

Engine::Rect GuiScreenManager::ScreenCoords() const {
    // These are opposite corners of the view. If they lie at (-4, -3) and (4, 3), the result
    // starts at (-4, -3) and is 8 wide and 6 high; depth is dropped.
    Engine::Vector3 low = worldCamera->ViewportToWorld({0, 0, 0}), high = worldCamera->ViewportToWorld({1, 1, 1});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Ref<GuiScreen> GuiScreenManager::Find(GuiScreenType type) const {
    auto found = std::find_if(activeScreens.begin(), activeScreens.end(),
        [&](const auto& screen) { return screen && screen->ScreenType() == type; });
    return found == activeScreens.end() ? Ref<GuiScreen>() : *found;
}

Ref<GuiScreen> GuiScreenManager::Show(GuiScreenType type, Transition transition, ShowCallback callback) {
    // One screen of a type at a time: an open one is returned as it is, and the callback isn't
    // called.
    if (auto screen = Find(type)) return screen;
    if (KeepsBannerAway(type)) SetBannerLocked(type, true);
    auto screen =
        ObjectCreator::CreateInPlace<GuiScreen>(ContentStorage::Instance()->NeededPrefab(type), &screensRoot->Owner());
    // Listed before Show, so that Find already sees the screen when callbacks run.
    activeScreens.push_back(screen);
    // GuiScreen calls back when its animation begins, so the cover lifts while the new screen is
    // still coming in.
    screen->Show([=, this](EngineUiControl& control) {
        OpenAnimation(transition);
        if (callback) callback(control);
    });
    return screen;
}

void GuiScreenManager::ChangeTo(GuiScreenType type) {
    if (!ActiveScreen()) return void(Show(type, Transition::Covered));
    // Hide lowers the cover and leaves it down; the Show in its callback lifts it once the new
    // screen is there.
    Hide(Transition::Covered, [=, this](GuiScreen&) { Show(type, Transition::Covered); });
}

// When there is no screen to close, the cover goes down here, as nobody else would do it.
void GuiScreenManager::Close(const Choice& choose, Transition transition, HideCallback callback) {
    auto close = [=, this] {
        // Chosen only when the cover is down, so it is the screen that fits at that moment, which
        // may differ from the one open when Close was called.
        auto screen = choose();
        if (!screen) return OpenAnimation(transition);
        screen->Hide([=, this](EngineUiControl&) {
            // Taken from the list first, since the callback may show another screen of the same type.
            std::erase(activeScreens, screen);
            if (callback) Engine::Log::Guard([&] { callback(*screen); }, screen->Name());
            // Not before the next screen has its own lock, or the banner would flash between the two.
            if (KeepsBannerAway(screen->ScreenType())) SetBannerLocked(screen->ScreenType(), false);
            // Destroyed last, because the callback and the banner check still use the screen.
            Engine::Destroy(&screen->Owner());
        });
    };
    CloseAnimation(transition, close);
}

// Empty for every transition but Covered, which makes both animations go straight to their
// callbacks.
Ref<TransactionScreen> GuiScreenManager::CoverOf(Transition transition) const {
    return transition == Transition::Covered ? transactionScreen : Ref<TransactionScreen>();
}

void GuiScreenManager::CloseAnimation(Transition transition, const Engine::Action& callback) {
    auto cover = CoverOf(transition);
    // Without a cover the callback runs inside this call, so the screen may be closed before Hide
    // returns to its caller.
    cover ? cover->Show(callback) : callback();
}

void GuiScreenManager::OpenAnimation(Transition transition, const Engine::Action& callback) {
    auto cover = CoverOf(transition);
    if (cover)
        cover->Hide(callback);
    else if (callback)
        callback();
}

void GuiScreenManager::Hide(GuiScreenType type, Transition transition, HideCallback callback) {
    Close([=, this] { return Find(type); }, transition, std::move(callback));
}

void GuiScreenManager::Hide(Transition transition, HideCallback callback) {
    Close([this] { return ActiveScreen(); }, transition, std::move(callback));
}

void GuiScreenManager::DestroyLoaderScreen() {
    // Only begins the hiding. OnLoaderHide destroys the object when the loader reports that it has
    // gone, so its animation isn't cut short.
    if (loaderScreen) loaderScreen->Hide();
}

void GuiScreenManager::OnLoaderHide() {
    // Unbound while the loader still exists, since the next step destroys it.
    loaderScreen->OnLoaderHide -= Engine::Bind(this, &GuiScreenManager::OnLoaderHide);
    Engine::Destroy(&loaderScreen->Owner());
    Engine::Resources::UnloadUnused();
}

}
