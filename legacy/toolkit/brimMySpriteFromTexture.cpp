/*
 * Wraps a whole texture in a collection with a single sprite and shows that on the object's sprite
 * component. A new texture builds a new collection, and clearing takes it off the sprite again.
 */
#include "legacy/toolkit/brimMySpriteFromTexture.h"

#include "engine/scene/Scene.h"
#include "framework/general/assets/TextureManager.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::Legacy {

DESCRIBED(brimMySpriteFromTexture)

void brimMySpriteFromTexture::SetTexture(Ref<Texture> value) {
    if (texture == value) return;
    texture = value;
    // Does nothing for null, so the old collection stays on show until Clear.
    ForceBuild();
}

Ref<brimBaseSprite> brimMySpriteFromTexture::Sprite() {
    auto sprite = GetComponent<brimBaseSprite>();
    if (sprite) return sprite;
    CustomDebug::Log("brimSpriteFromTexture - Missing sprite object. Creating.");
    return Owner().AddComponent<brimSprite>();
}

Ref<Material> brimMySpriteFromTexture::CollectionMaterial() const {
    return spriteCollection && spriteCollection->Count() ? spriteCollection->Inst()->SpriteDefinitions()[0].materialInst
                                                         : Ref<Material>();
}

void brimMySpriteFromTexture::OnAwake() {
    // A copy that brings a collection along goes on using it.
    if (!spriteCollection) ForceBuild();
}

void brimMySpriteFromTexture::ForceBuild() {
    if (!texture) return;
    spriteCollection = brimSpriteCollectionData::FromTexture(texture, {{"unnamed", {}, anchor}}, unitsPerPixel);
    spriteCollection->spriteCollectionName = "SpriteFromTexture " + texture->Name();
    Sprite()->SetSprite(spriteCollection, 0);
}

void brimMySpriteFromTexture::Clear() {
    auto sprite = GetComponent<brimBaseSprite>();
    // A sprite that has been given another collection in the meantime is left alone.
    if (sprite && spriteCollection && sprite->Collection() == spriteCollection) sprite->SetSprite({}, 0);
    spriteCollection = {};
}

void TextureHelper::UnloadTexture(Ref<brimMySpriteFromTexture> sprite) {
    if (!sprite) return;
    // The sprite lets go of the collection before its texture is unloaded, and the texture is
    // forgotten last because the unloading still needs it.
    sprite->Clear();
    General::TextureManager::UnloadTexture(sprite->GetTexture());
    sprite->SetTexture({});
}

}
