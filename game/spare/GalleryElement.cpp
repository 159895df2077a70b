#include "game/spare/GalleryElement.h"

#include "game/pictures/GalleryManager.h"

namespace Game {

DESCRIBED(GalleryElement)
DESCRIBED(GalleryPicture)

int HashOf(const DynamicScrollInfo& info) {
    auto hash = [](const GalleryArtwork& picture) { return static_cast<unsigned>(picture.artwork->Hash()); };
    const auto& pictures = info.descriptions;
    return pictures.empty() ? 0 : static_cast<int>(hash(pictures.front()) + hash(pictures.back()));
}

void GalleryElement::SetArtwork(GalleryArtwork artwork, Description description) {
    cachedArtwork = std::move(artwork);
    currentDescription = std::move(description);
    UpdateElement(cachedArtwork);
}

void GalleryElement::Show(const Engine::Action& whenShown) {
    if (whenShown) whenShown();
}

void GalleryPicture::UpdateElement(const GalleryArtwork& artwork) {
    GetComponent<PreviewButtonNew>()->SetArtwork(artwork);
}

void GalleryPicture::OnReturnToPool() {
    StopAllRoutines();
    for (const auto& preview : Owner().GetComponentsBelow<PreviewPuzzle>(true)) preview->Clear();
}

void GalleryPicture::ShowInCamera() {
    if (IsActiveAndEnabled()) StartRoutine(RemoveNew());
}

Engine::Routine GalleryPicture::RemoveNew() {
    co_await Engine::Seconds(timeForRemoveNew);
    Artwork& artwork = *ShownArtwork().artwork;
    if (GalleryManager::IsNew(artwork) && GalleryManager::Instance()->MarkShown(artwork)) OnNewArtworkShown(artwork);
}

}
