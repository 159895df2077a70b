/*
 * Turns a definition of a sprite collection into an engine sprite and hands it to the
 * SpriteRenderer on the same object. Most setters only store their value; UpdateSpriteRenderer is
 * what makes it visible. Finished sprites lie in a cache shared by all instances, and LateUpdate
 * runs the update again once the texture's size differs from the one last shown.
 */
#include "legacy/toolkit/SpriteRenderInitializer.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace Modules::Legacy {

DESCRIBED(SpriteRenderInitializer)

void SpriteRenderInitializer::OnAwake() {
    if (collection) UpdateSpriteRenderer();
}

void SpriteRenderInitializer::SetSprite(
    Ref<brimSpriteCollectionData> newCollection, int id, std::optional<Anchor> anchor) {
    collection = newCollection;
    if (anchor) anchorPoint = *anchor;
    // The collection has to be stored by now, because the number is clamped to its count.
    SetSpriteID(id);
    UpdateSpriteRenderer();
}

void SpriteRenderInitializer::SetSpriteID(int id) {
    // In a collection of 10, 12 becomes 9 and -3 becomes 0. The inner max keeps the upper bound at
    // 0 for an empty collection, since clamp needs bounds in order.
    spriteId = std::clamp(id, 0, std::max(collection ? collection->Count() - 1 : 0, 0));
}

const brimSpriteDefinition* SpriteRenderInitializer::CurrentSprite() const {
    auto inst = collection ? collection->Inst() : collection;
    return inst && spriteId >= 0 && spriteId < inst->Count() ? &inst->SpriteDefinitions()[spriteId] : nullptr;
}

bool SpriteRenderInitializer::SetSprite(
    Ref<brimSpriteCollectionData> newCollection, const std::string& name, std::optional<Anchor> anchor) {
    int id = newCollection ? newCollection->GetSpriteIdByName(name, -1) : -1;
    if (id < 0) {
        Log::Error("SetSprite - Sprite not found in collection: " + name);
        return false;
    }
    SetSprite(newCollection, id, anchor);
    return true;
}

Vector2 SpriteRenderInitializer::TextureSize() const {
    const brimSpriteDefinition* current = CurrentSprite();
    auto texture = current && current->materialInst ? current->materialInst->MainTexture() : Ref<Texture>();
    // A missing texture counts as 1 x 1, so the arrival of a real one shows up as a change of
    // size.
    return texture ? Vector2(texture->Width(), texture->Height()) : Vector2(1);
}

void SpriteRenderInitializer::UpdateSpriteRenderer() {
    // Everybody who shows the same part of a texture in the same way shares the engine's sprite, for as long as the
    // texture has this size.
    struct MadeSprite {
        Ref<Sprite> sprite;
        Vector2 textureSize;
    };
    static std::map<std::tuple<std::int32_t, int, Anchor, int>, MadeSprite> spritesCache;
    if (collection && (spriteId < 0 || spriteId >= collection->Count())) spriteId = 0;
    auto renderer = GetComponent<SpriteRenderer>();
    // Stored before the early return, or LateUpdate would repeat the update each frame while there
    // is nothing to show.
    Vector2 whole = shownSize = TextureSize();
    const brimSpriteDefinition* current = CurrentSprite();
    if (!current || current->uvs.empty()) {
        if (renderer) renderer->SetSprite({});
        return;
    }
    auto& [sprite, textureSize] =
        spritesCache[{collection->Inst().InstanceId(), spriteId, anchorPoint, PixelsPerMeter()}];
    // The exchange stands first so that the new size is recorded in either case. When a texture
    // changes its size, the first component to notice replaces the shared sprite, and the others
    // pick it up in their own update.
    if (std::exchange(textureSize, whole) != whole || !sprite) {
        const brimSpriteDefinition& definition = *current;
        auto texture = definition.materialInst ? definition.materialInst->MainTexture() : Ref<Texture>();
        // Texture coordinates are fractions: 0.25 of a texture 1024 wide is pixel 256.
        Vector2 corner = definition.uvs[0] * whole;
        Vector2 trimmed(definition.boundsData[1]), untrimmed(definition.untrimmedBoundsData[1]);
        // The distance from the untrimmed picture's lower corner to the trimmed one's: half the
        // difference in size plus the offset between the centres.
        Vector2 cutOff =
            (untrimmed - trimmed) * 0.5f + Vector2(definition.boundsData[0] - definition.untrimmedBoundsData[0]);
        // The anchor refers to the untrimmed picture, the pivot to the trimmed one. With widths of
        // 100 and 60 and centres 10 apart, 30 is cut off, so an anchor at 0.5 becomes (50 - 30) /
        // 60 = 0.33. An empty size would divide by zero and takes the middle.
        Vector2 pivot =
            trimmed.x > 0 && trimmed.y > 0 ? (AnchorPointVect2() * untrimmed - cutOff) / trimmed : Vector2(0.5f);
        sprite = Make<Sprite>(texture, Rect{corner.x, corner.y, definition.PixelSize().x, definition.PixelSize().y},
            pivot, float(PixelsPerMeter()));
    }
    if (renderer) renderer->SetSprite(sprite);
}

}
