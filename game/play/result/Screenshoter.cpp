#include "game/play/result/Screenshoter.h"

#include "engine/graphics/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"

namespace Game {

// Where the mark stands: left, bottom, width and height as parts of the picture.
static constexpr Engine::Vector4 MarkRect{0.52f, 0.03f, 0.45f, 0.045f};

void Screenshoter::OnAwake() { pictureCamera->SetEnabled(false); }

Engine::Ref<Engine::Texture> Screenshoter::Take() {
    if (!target) {
        target = Engine::Make<Engine::RenderTexture>(Size, Size, 4);
        pictureCamera->SetOrthographicSize(Engine::RectOf(*this).Size().y * GetTransform().Scale().y / 2);
        pictureCamera->SetTarget(target);
        texture = Engine::Make<Engine::Texture>(Size, Size);
        texture->SetName("Screenshot");
    }
    pictureCamera->Render();
    if (watermark) {
        auto mark = Engine::Duplicate(*watermark);
        mark->SetVector("_MarkRect", MarkRect);
        Engine::Graphics::Blit(watermark->MainTexture(), target, *mark);
        Engine::Destroy(mark);
    }
    auto before = Engine::RenderTexture::SetActive(target);
    Engine::RenderTexture::ReadPixels(*texture, 0, 0, Size, Size);
    Engine::RenderTexture::SetActive(before);
    return texture;
}

void Screenshoter::OnDestroy() {
    Engine::Destroy(target);
    Engine::Destroy(texture);
}

}
