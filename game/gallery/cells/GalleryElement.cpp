#include "game/gallery/cells/GalleryElement.h"

namespace Game {

DESCRIBED(GalleryElement)

void GalleryElement::SetArtwork(GalleryArtwork artwork, Description description) {
    cachedArtwork = std::move(artwork);
    currentDescription = std::move(description);
    UpdateElement(cachedArtwork);
}

void GalleryElement::Show(const Engine::Action& whenShown) {
    if (whenShown) whenShown();
}

}
