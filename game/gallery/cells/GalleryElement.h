#pragma once

#include "engine/core/Callback.h"
#include "game/gallery/scroll/DynamicScroll.h"

namespace Game {

// Anything that shows a picture on a page of the gallery.
class GalleryElement : public Engine::Component {
public:
    using Description = std::shared_ptr<BaseDynamicScrollElementDescription>;

    // Pools keep elements of one type together.
    int ElementType() const { return elementType; }
    // Where the element stands on its page; empty in a grid, which places its rows itself.
    const Description& CurrentDescription() const { return currentDescription; }
    const GalleryArtwork& ShownArtwork() const { return cachedArtwork; }
    void SetArtwork(GalleryArtwork artwork, Description description = {});

    // Tells the element that the player sees it.
    virtual void ShowInCamera() {}
    // Calls back when the element has appeared, which is at once unless it comes with an effect.
    virtual void Show(const Engine::Action& whenShown);

protected:
    virtual void UpdateElement(const GalleryArtwork& artwork) = 0;

private:
    int elementType = 0;
    Description currentDescription;
    GalleryArtwork cachedArtwork;
    DESCRIBE(GalleryElement, Engine::Component, elementType)
};

}
