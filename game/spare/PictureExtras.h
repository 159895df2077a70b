#pragma once

#include "game/pictures/GalleryManager.h"

// What else a picture may carry, and be asked.
namespace Game {

// An outline drawn beforehand.
struct WireframeData : IArtworkValue {
    Engine::Ref<Engine::Mesh> wireframeMesh;
    DESCRIBE(WireframeData, (IArtworkValue), wireframeMesh)
};

// Whether these are the tags of a category's own collection.
bool IsCategoryCollectionCollection(const GalleryTagContainer& tags);

// Whether a picture may be opened.
class ArtworkUnlockCondition {
public:
    virtual ~ArtworkUnlockCondition() = default;
    virtual bool IsUnlocked() const = 0;

private:
    DESCRIBE(ArtworkUnlockCondition, ())
};

struct ArtworkUnlockConditionCompleted : ArtworkUnlockCondition {
    std::string artworkName;
    Engine::Ref<ArtworkCollection> artworkCollection;
    bool IsUnlocked() const override;
    DESCRIBE(ArtworkUnlockConditionCompleted, (ArtworkUnlockCondition), artworkName, artworkCollection)
};

struct ArtworkUnlockConditionAchievement : ArtworkUnlockCondition {
    std::string achievementId;
    bool IsUnlocked() const override { return false; }
    DESCRIBE(ArtworkUnlockConditionAchievement, (ArtworkUnlockCondition), achievementId)
};

}
