#pragma once

#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"

namespace Game {

// A row of the gallery's grid.
class GalleryScrollCellView : public TorvikScrollerCellView, public IArtworksRow {
public:
    void SetData(const GalleryArtworks& artworks) override;
    void RefreshCellView() override { SetData(GalleryArtworks(shown)); }
    // None of its pictures shines.
    bool IsShineEffectAvailable() const;
    // On one of them.
    void PlayShineEffect();

private:
    std::vector<Ref<PreviewButtonNew>> previewButtons;
    Ref<Engine::HorizontalLayoutGroup> layoutGroup;
    GalleryArtworks shown;
    DESCRIBE(GalleryScrollCellView, TorvikScrollerCellView, previewButtons, layoutGroup)
};

}
