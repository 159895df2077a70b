#pragma once

#include "engine/graphics/SpriteRenderer.h"
#include "legacy/toolkit/brimBaseSprite.h"

namespace Modules::Legacy {

// Shows a collection's sprite with the engine's own sprite renderer beside it.
class SpriteRenderInitializer : public Component, public ISpriteCollectionForceBuild {
public:
    Ref<brimSpriteCollectionData> Collection() const { return collection; }
    void SetCollection(Ref<brimSpriteCollectionData> value) { collection = value; }
    int SpriteID() const { return spriteId; }
    // Chooses the collection's sprite with this number, or the nearest one. ForceBuild shows it.
    void SetSpriteID(int id);
    // Null without a collection.
    const brimSpriteDefinition* CurrentSprite() const;
    std::string SpriteName() const { return collection ? collection->GetNameForSpriteID(spriteId) : std::string(); }
    Anchor AnchorPoint() const { return anchorPoint; }
    Vector2 AnchorPointVect2() const { return PartOf(anchorPoint); }
    void SetAnchorPoint(Anchor value) { anchorPoint = value; }
    int TargetPixelsPerMeter() const { return targetPixelsPerMeter; }
    int PixelsPerMeter() const { return brimSystem::IsRetina() ? targetPixelsPerMeter * 2 : targetPixelsPerMeter; }
    void SetTargetPixelsPerMeter(int value) { targetPixelsPerMeter = value; }

    void SetSprite(Ref<brimSpriteCollectionData> newCollection, int id, std::optional<Anchor> anchor = {});
    bool SetSprite(
        Ref<brimSpriteCollectionData> newCollection, const std::string& name, std::optional<Anchor> anchor = {});
    // After a change of the anchor or the pixels.
    void UpdateSpriteRenderer();

    bool UsesSpriteCollection(Ref<brimSpriteCollectionData> spriteCollection) const override {
        return collection == spriteCollection;
    }
    void ForceBuild() override { UpdateSpriteRenderer(); }

protected:
    void OnAwake() override;
    // An atlas that loads in the background gets its size later.
    void LateUpdate() override {
        if (TextureSize() != shownSize) UpdateSpriteRenderer();
    }

private:
    Vector2 TextureSize() const;
    Vector2 shownSize{0};
    Ref<brimSpriteCollectionData> collection;
    int spriteId = 0, targetPixelsPerMeter = 100;
    Anchor anchorPoint = Anchor::MiddleCenter;
    DESCRIBE(SpriteRenderInitializer, Component, collection, spriteId, anchorPoint, targetPixelsPerMeter)
};

}
