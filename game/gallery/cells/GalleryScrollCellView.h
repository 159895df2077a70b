#pragma once

#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"

namespace Game {

// A row of the gallery's grid.
class GalleryScrollCellView : public TorvikScrollerCellView, public IArtworksRow {
public:
    void SetData(const GalleryArtworks& artworks) override;
    void RefreshCellView() override { SetData(GalleryArtworks(shown)); }
    // Whether none of the row's pictures shines.
    bool IsShineEffectAvailable() const;
    // Lets a shine run over one of the row's pictures.
    void PlayShineEffect();

private:
    std::vector<Ref<PreviewButtonNew>> previewButtons;
    Ref<Engine::HorizontalLayoutGroup> layoutGroup;
    GalleryArtworks shown;
    DESCRIBE(GalleryScrollCellView, TorvikScrollerCellView, previewButtons, layoutGroup)
};

}
