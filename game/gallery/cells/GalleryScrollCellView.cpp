#include "game/gallery/cells/GalleryScrollCellView.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(GalleryScrollCellView)

void GalleryScrollCellView::SetData(const GalleryArtworks& artworks, int columns) {
    shown = static_cast<int>(artworks.size());
    auto parent = Ref(&layoutGroup->Owner());
    while (static_cast<int>(previewButtons.size()) < columns)
        previewButtons.push_back(ObjectCreator::CreateObject<PreviewButtonNew>(picturePrefab, parent));
    float spacing = layoutGroup->Spacing();
    Engine::RectOf(*layoutGroup).SetSize(0, columns * (PreviewButtonNew::CELL_SIZE + spacing) - spacing);
    for (std::size_t i = 0; i < previewButtons.size(); i++) {
        previewButtons[i]->Owner().SetActive(i < artworks.size());
        if (i < artworks.size()) previewButtons[i]->SetArtwork(artworks[i]);
    }
}

bool GalleryScrollCellView::IsShineEffectAvailable() const {
    return !previewButtons.empty() && std::all_of(previewButtons.begin(), previewButtons.end(), [](const auto& button) {
        return button->IsShineEffectAvailable();
    });
}

void GalleryScrollCellView::PlayShineEffect() {
    if (shown == 0 || !IsShineEffectAvailable()) return;
    // The last row may have fewer pictures than buttons.
    previewButtons[Engine::Random::Range(0, shown)]->PlayShineEffect();
}

}
