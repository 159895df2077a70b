#pragma once

#include "engine/graphics/Camera.h"
#include "engine/ui/Canvas.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "ui/screens/GuiScreen.h"
#include "ui/screens/LoaderScreen.h"
#include "ui/screens/TransactionScreen.h"

namespace Game {

// How one screen gives way to another: in plain sight, or behind the cover.
enum class Transition { Bare, Covered };

// Shows one screen at a time, made from its template and destroyed when it is hidden. A covered hide leaves the cover
// up, and the next covered show takes it down.
class GuiScreenManager : public Modules::General::SingletonBehaviour<GuiScreenManager> {
public:
    using ShowCallback = EngineUiControl::Callback;
    using HideCallback = std::function<void(GuiScreen&)>;

    // Puts a screen in the place of the active one, behind the cover.
    void ChangeTo(GuiScreenType type);

    // A screen that is up already is answered as it is, without a callback.
    Engine::Ref<GuiScreen> Show(
        GuiScreenType type, Transition transition = Transition::Bare, ShowCallback callback = {});
    // The first screen of a type, or the active one. Nothing is called back when there is none; an error of the
    // callback goes to the log, and the screen goes all the same.
    void Hide(GuiScreenType type, Transition transition = Transition::Bare, HideCallback callback = {});
    void Hide(Transition transition = Transition::Bare, HideCallback callback = {});

    Engine::Ref<GuiScreen> ActiveScreen() const {
        return activeScreens.empty() ? Engine::Ref<GuiScreen>() : activeScreens.back();
    }
    // The gallery and the settings keep banners away while they are up. The play screen lets them come when it appears,
    // and keeps them away from its end until it appears again.
    static void SetBannerLocked(GuiScreenType type, bool isLocked);
    bool IsActiveScreensContainsScreenWithType(GuiScreenType type) const { return static_cast<bool>(Find(type)); }

    Engine::Ref<Engine::RectTransform> RootRectTransform() const { return screensRoot.As<Engine::RectTransform>(); }
    Engine::Rect ScreenCoords() const; // what is seen of the world
    Engine::Ref<Engine::Camera> WorldCamera() const { return worldCamera; }
    Engine::Ref<Engine::Camera> BackgroundCamera() const { return backgroundCamera; }
    Engine::Ref<Engine::Canvas> Canvas() const { return canvas; }

    // Goes on behind the cover, or once the cover is down again; without one at once.
    void CloseAnimation(Transition transition, const Engine::Action& callback);
    void OpenAnimation(Transition transition, const Engine::Action& callback = {});

    // Fades the picture away with which the program has started, once the first screen is up.
    void DestroyLoaderScreen();
    bool IsLoaderShown() const { return static_cast<bool>(loaderScreen); }
    // Whether one screen is turning into the next.
    bool IsChanging() const { return transactionScreen && transactionScreen->IsSeen(); }
    // The place of the start picture's drawing in the world. Nobody may ask once that picture has gone.
    Engine::Bounds GetPuzzleBoundsFromLoaderScreen() const { return loaderScreen->GetPuzzleBounds(ScreenCoords()); }

protected:
    void OnAwake() override;

private:
    using Choice = std::function<Engine::Ref<GuiScreen>()>;
    void Close(const Choice& choose, Transition transition, HideCallback callback);
    Engine::Ref<GuiScreen> Find(GuiScreenType type) const;
    Engine::Ref<TransactionScreen> CoverOf(Transition transition) const;
    void OnLoaderHide();

    Engine::Ref<Engine::Camera> worldCamera, backgroundCamera;
    Engine::Ref<Engine::Canvas> canvas;
    Engine::Ref<Engine::Transform> screensRoot;
    Engine::Ref<LoaderScreen> loaderScreen;
    std::vector<Engine::Ref<GuiScreen>> activeScreens; // the last one is active
    Engine::Ref<TransactionScreen> transactionScreen;

    DESCRIBE(GuiScreenManager, SingletonBehaviour<GuiScreenManager>, worldCamera, backgroundCamera, canvas, screensRoot)
};

}
