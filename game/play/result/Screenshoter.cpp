#include "game/play/result/Screenshoter.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace Game {

DESCRIBED(Screenshoter)

void Screenshoter::OnAwake() { pictureCamera->SetEnabled(false); }

Engine::Ref<Engine::Texture> Screenshoter::Take() {
    if (!target) {
        target = Engine::Make<Engine::RenderTexture>(Size, Size, 4);
        pictureCamera->SetTarget(target);
        texture = Engine::Make<Engine::Texture>(Size, Size);
        texture->SetName("Screenshot");
    }
    pictureCamera->SetOrthographicSize(Engine::RectOf(*this).Size().y * GetTransform().Scale().y / 2);
    watermark->SetActive(true);
    Engine::Canvas::UpdateAll();
    pictureCamera->Render();
    watermark->SetActive(false);
    auto before = Engine::RenderTexture::SetActive(target);
    Engine::RenderTexture::ReadPixels(*texture, 0, 0, Size, Size);
    Engine::RenderTexture::SetActive(before);
    return texture;
}

}
