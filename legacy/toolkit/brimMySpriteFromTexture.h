#pragma once

#include "legacy/toolkit/brimSprite.h"

namespace Modules::Legacy {

// Makes a sprite of a whole texture and shows it on the object.
class brimMySpriteFromTexture : public Component {
public:
    Ref<Texture> GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> value);
    // The object's sprite, added when it has none.
    Ref<brimBaseSprite> Sprite();
    bool IsSpriteCollectionExist() const { return static_cast<bool>(spriteCollection); }
    Ref<brimSpriteCollectionData> SpriteCollection() const { return spriteCollection; }
    Ref<Material> CollectionMaterial() const;
    void ForceBuild();
    // Forgets the sprite, not the texture.
    void Clear();

protected:
    void OnAwake() override;
    void OnDestroy() override { Clear(); }

private:
    float unitsPerPixel = 1;
    Anchor anchor = Anchor::MiddleCenter;
    Ref<Texture> texture;
    Ref<brimSpriteCollectionData> spriteCollection; // made here, and shared with copies
    DESCRIBE(brimMySpriteFromTexture, Component, unitsPerPixel, anchor, texture, spriteCollection)
};

namespace TextureHelper {

// Takes the sprite and its texture away.
void UnloadTexture(Ref<brimMySpriteFromTexture> sprite);

}

}
