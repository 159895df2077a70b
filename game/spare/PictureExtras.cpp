#include "game/spare/PictureExtras.h"

#include <algorithm>

namespace Game {

DESCRIBED(WireframeData)
DESCRIBED(ArtworkUnlockCondition)
DESCRIBED(ArtworkUnlockConditionCompleted)
DESCRIBED(ArtworkUnlockConditionAchievement)

bool IsCategoryCollectionCollection(const GalleryTagContainer& tags) {
    const auto& entries = GalleryManager::Instance()->GalleryDescriptions();
    return std::any_of(entries.begin(), entries.end(), [&](const GalleryTagDescription& entry) {
        return entry.collectionType == CollectionType::Category && entry.artworkCollection &&
            entry.artworkCollection->Tags().Tags() == tags.Tags();
    });
}

bool ArtworkUnlockConditionCompleted::IsUnlocked() const {
    auto artwork = artworkCollection ? artworkCollection->GetArtwork(artworkName) : nullptr;
    auto state = artwork ? artwork->GetValue<SerializedStateData>() : nullptr;
    return state && state->isCompleted;
}

}
