#pragma once

#include "engine/animation/Curve.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "platform/device/SplashHelper.h"

namespace Game {

// Shows the picture with which the phone has started the program, until the first screen is ready.
class LoaderScreen : public Engine::Component {
public:
    Engine::EventOf<LoaderScreen> OnLoaderHide; // once it has faded out

    void Show();
    void Hide();
    // Where the picture's drawing lies in the world. The screen is the part of the world that is seen.
    Engine::Bounds GetPuzzleBounds(Engine::Rect screen) const;

protected:
    void OnRectChanged() override;
    void OnDestroy() override { splashHelper.UnloadSplash(loadedTexture); }

private:
    void OnComplete();
    Engine::Routine Rehearse();

    Engine::Ref<Engine::RawImage> loaderImage, backImage;
    float fadeDuration = 0;
    Engine::Curve fadeCurve;
    Engine::Ref<Engine::LayoutElement> loaderLayoutElement, backLayoutElement;
    // A little of everything with which the next screens are drawn, too pale to be seen.
    Engine::Ref<Engine::SceneObject> rehearsal;
    Engine::Ref<Engine::Texture> loadedTexture;
    Engine::Bounds drawing; // in its pixels, from its middle
    Modules::General::Utilities::SplashHelper splashHelper;
    DESCRIBE(LoaderScreen, Engine::Component, loaderImage, backImage, fadeDuration, fadeCurve, loaderLayoutElement,
        backLayoutElement, rehearsal)
};

}
