#include "ui/screens/LoaderScreen.h"

#include "engine/animation/Tween.h"
#include "engine/device/Application.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/helpers/ColorExtension.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(LoaderScreen)

// Lighter pixels are the paper around the drawing.
static constexpr float MinWhiteColorBrightness = 0.99f;

// Where the drawing lies, in pixels from the picture's middle.
static Engine::Bounds FindDrawing(const Engine::Texture& picture) {
    int width = picture.Width(), height = picture.Height();
    auto* pixels = reinterpret_cast<const Engine::Color32*>(picture.Content().data());
    auto isDrawn = [&](int x, int y) {
        Engine::Color32 pixel = pixels[std::size_t(y) * width + x];
        return pixel != Engine::Color32{255, 255, 255} && // most are; the start waits for this
            Modules::General::ColorExtension::GetBrightness(Engine::ToColor(pixel)) < MinWhiteColorBrightness;
    };
    auto isRowDrawn = [&](int y) {
        for (int x = 0; x < width; x++)
            if (isDrawn(x, y)) return true;
        return false;
    };
    // It reaches from its highest row down to the first empty one.
    int top = height - 1, left = 0, right = width - 1;
    while (top >= 0 && !isRowDrawn(top)) top--;
    int bottom = top;
    while (bottom >= 0 && isRowDrawn(bottom)) bottom--;
    bottom = bottom < 0 ? -1 : bottom + 1;
    auto isColumnDrawn = [&](int x) {
        for (int y = std::max(bottom, 0); y <= top; y++)
            if (isDrawn(x, y)) return true;
        return false;
    };
    while (left < width && !isColumnDrawn(left)) left++;
    while (right >= 0 && !isColumnDrawn(right)) right--;
    if (left == width) left = -1;
    Engine::Vector3 middle(width / 2.0f, height / 2.0f, 0);
    return {Engine::Vector3(left, bottom, 0) - middle, Engine::Vector3(right, top, 0) - middle};
}

static void SetPreferredSize(Engine::Ref<Engine::LayoutElement> element, Vector2 size) {
    if (!element) return;
    for (int axis : {0, 1}) element->SetPreferredSize(axis, size[axis]);
}

void LoaderScreen::Show() {
    loaderImage->Owner().SetActive(true);
    loadedTexture = splashHelper.LoadSplash();
    // As long as its pixels are here: reading them back from the device would take the start's largest piece of memory.
    if (loadedTexture) drawing = FindDrawing(*loadedTexture);
    loaderImage->SetTexture(loadedTexture);
    loaderImage->SetColor(Engine::Color::White);
    backImage->Owner().SetActive(true);
    backImage->SetColor(Engine::Color::Black);
    OnRectChanged();
    if (rehearsal) StartRoutine(Rehearse());
}

// Some desktops size the window themselves, once it is there.
void LoaderScreen::OnRectChanged() {
    Vector2 screen = Engine::Application::ScreenSize();
    SetPreferredSize(backLayoutElement, screen);
    if (!loadedTexture) return;
    // The picture's paper goes on to the screen's edges.
    Vector2 picture = splashHelper.SplashSize(), size = glm::max(picture, screen), part = size / picture;
    SetPreferredSize(loaderLayoutElement, size);
    loaderImage->SetTexturePart({(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y});
}

// The device compiles its shaders and the fonts draw their letters while the player looks at the picture, which comes
// first; a little in each frame.
Engine::Routine LoaderScreen::Rehearse() {
    co_await Engine::EndOfFrame();
    for (Engine::SceneObject* part : rehearsal->Children()) {
        co_await Engine::EndOfFrame();
        part->SetActive(true);
    }
}

void LoaderScreen::Hide() {
    if (rehearsal) rehearsal->SetActive(false);
    if (!(fadeDuration > 0)) return OnComplete();
    if (loadedTexture) backImage->Owner().SetActive(false); // the dark ground would shine through
    for (const auto& image : {backImage, loaderImage}) {
        auto fade = Engine::Tween::Fade(image, 0, fadeDuration).SetEase(fadeCurve);
        if (image == loaderImage) fade.OnComplete(Engine::Bind(this, &LoaderScreen::OnComplete));
    }
}

void LoaderScreen::OnComplete() {
    loaderImage->Owner().SetActive(false);
    backImage->Owner().SetActive(false);
    OnLoaderHide();
}

Engine::Bounds LoaderScreen::GetPuzzleBounds(Engine::Rect screen) const {
    if (!loadedTexture) return {};
    Engine::Vector3 scale(splashHelper.SplashSize() / Engine::Application::ScreenSize() *
            Vector2(screen.width / loadedTexture->Width(), screen.height / loadedTexture->Height()),
        0);
    return {drawing.min * scale, drawing.max * scale};
}

}
