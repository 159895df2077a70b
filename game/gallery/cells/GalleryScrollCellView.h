#pragma once

#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"

namespace Game {

// A row of the gallery's grid.
class GalleryScrollCellView : public TorvikScrollerCellView, public IArtworksRow {
public:
    void SetData(const GalleryArtworks& artworks, int columns) override;
    // Whether none of the row's pictures shines.
    bool IsShineEffectAvailable() const;
    // Lets a shine run over one of the row's pictures.
    void PlayShineEffect();

private:
    Ref<Engine::SceneObject> picturePrefab;
    std::vector<Ref<PreviewButtonNew>> previewButtons; // at least one for each column
    Ref<Engine::HorizontalLayoutGroup> layoutGroup;
    int shown = 0; // pictures
    DESCRIBE(GalleryScrollCellView, TorvikScrollerCellView, picturePrefab, layoutGroup)
};

}
