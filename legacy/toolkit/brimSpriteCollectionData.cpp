#include "legacy/toolkit/brimSpriteCollectionData.h"

#include "framework/general/assets/TextureManager.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::Legacy {

DESCRIBED(brimSpriteDefinition)
DESCRIBED(brimSpriteRegion)
DESCRIBED(brimSliceBorders)
DESCRIBED(brimSliceBordersCollector)
DESCRIBED(brimSpriteCollectionData)

Vector2 brimSpriteDefinition::Paint() const {
    if (uvs.empty()) return Vector2(0);
    Vector2 low = uvs[0], high = low;
    for (Vector2 place : uvs) {
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    Vector2 pixels = flipped == FlipMode::None ? PixelSize() : Vector2(PixelSize().y, PixelSize().x);
    Vector2 half = (high - low) * 0.5f / glm::max(Vector2(1), pixels);
    return glm::clamp(uvs[0], low + half, high - half);
}

Ref<brimSpriteCollectionData> brimSpriteCollectionData::FromTexture(
    Ref<Texture> texture, std::vector<brimSpriteRegion> regions, float unitsPerPixel) {
    auto collection = Make<brimSpriteCollectionData>();
    collection->texture = texture;
    collection->regions = std::move(regions);
    collection->unitsPerPixel = unitsPerPixel;
    return collection;
}

brimSpriteCollectionData::~brimSpriteCollectionData() {
    for (const auto& made : textureInsts) General::TextureManager::UnloadTexture(made);
}

Ref<brimSpriteCollectionData> brimSpriteCollectionData::Inst() {
    Ref<brimSpriteCollectionData> inst = FindPlatformInstance(*this, platforms, platformSpecificData);
    if (inst) inst->Init();
    return inst;
}

void brimSpriteCollectionData::MakeDefinition(const brimSpriteRegion& region) {
    Vector2 whole(texture->Width(), texture->Height());
    Rect part = region.region.width > 0 ? region.region : Rect{0, 0, whole.x, whole.y};
    Vector2 size = part.Size() * unitsPerPixel;
    Rect area = Place(region.anchor, size);
    brimSpriteDefinition sprite;
    sprite.name = region.name;
    sprite.boundsData = sprite.untrimmedBoundsData = {Vector3(area.Center(), 0), Vector3(size, 0)};
    sprite.positions = {
        {area.x, area.y, 0}, {area.XMax(), area.y, 0}, {area.x, area.YMax(), 0}, {area.XMax(), area.YMax(), 0}};
    sprite.uvs = {Vector2(part.x, part.y) / whole, Vector2(part.XMax(), part.y) / whole,
        Vector2(part.x, part.YMax()) / whole, Vector2(part.XMax(), part.YMax()) / whole};
    sprite.indices = {0, 3, 1, 2, 3, 0};
    sprite.texelSize = Vector2(unitsPerPixel);
    sprite.colliderType = region.collider;
    if (region.collider == ColliderType::Box) sprite.colliderVertices = {{area.Center(), 0}, {size * 0.5f, 1}};
    spriteDefinitions.push_back(std::move(sprite));
}

void brimSpriteCollectionData::MakeTextures() {
    for (const auto& picture : pngTextures) {
        textureInsts.push_back(Make<Texture>(4, 4, TextureFormat::Argb32, textureMipMaps));
        if (!picture || !textureInsts.back()->Decode(picture->GetBytes()))
            Log::Error("A texture of the sprite collection " + Name() + " is no picture");
    }
    pngTextures.clear();
    std::size_t count = streamingTextures.size();
    bool hasSizes = widthTextures.size() == count && heightTextures.size() == count;
    for (std::size_t i = 0; i < count; i++)
        textureInsts.push_back(textureLoadAsync
                ? General::TextureManager::LoadTextureAsync(streamingTextures[i], textureMipMaps,
                      hasSizes ? widthTextures[i] : 4, hasSizes ? heightTextures[i] : 4)
                : General::TextureManager::LoadTexture(streamingTextures[i], textureMipMaps));
    for (std::size_t i = 0; i < textureInsts.size(); i++) {
        textureInsts[i]->SetName(internalResourcePrefix + ("PNG_" + Name() + "_" + std::to_string(i)));
        textureInsts[i]->SetFilter(textureFilterMode);
    }
}

void brimSpriteCollectionData::MakeMaterials() {
    if (needMaterialInstance) MakeTextures();
    if (materials.empty() && (texture || !textureInsts.empty())) {
        materials.push_back(Make<Material>("brim/BlendVertexColor"));
        materials.back()->SetMainTexture(texture);
    }
    for (std::size_t i = 0; i < materials.size(); i++) {
        materialInsts.push_back(needMaterialInstance && materials[i] ? Duplicate(*materials[i]) : materials[i]);
        std::size_t made = i < materialPngTextureId.size() ? materialPngTextureId[i] : 0;
        if (made < textureInsts.size() && materialInsts[i]) materialInsts[i]->SetMainTexture(textureInsts[made]);
    }
}

void brimSpriteCollectionData::Init() {
    Vector2 size = texture ? Vector2(texture->Width(), texture->Height()) : Vector2(0);
    if (cuts > 0 && cutSize == size) return;
    cutSize = size;
    if (texture && !regions.empty()) spriteDefinitions.clear();
    if (texture)
        for (const auto& region : regions) MakeDefinition(region);
    if (cuts++ == 0) MakeMaterials();
    for (std::size_t i = 0; i < spriteDefinitions.size(); i++) {
        std::size_t material = spriteDefinitions[i].materialId;
        if (material < materialInsts.size()) spriteDefinitions[i].materialInst = materialInsts[material];
        spriteNameLookupDict[spriteDefinitions[i].name] = static_cast<int>(i);
    }
    if (cuts == 1 && CustomDebug::Enable()) OnSpriteCollectionInitialize(*this);
}

Ref<Material> brimSpriteCollectionData::MaterialInstOf(Ref<Material> material) const {
    for (std::size_t i = 0; i < materials.size(); i++)
        if (materials[i] == material) return materialInsts[i];
    return {};
}

int brimSpriteCollectionData::Count() {
    auto inst = Inst();
    return inst ? static_cast<int>(inst->spriteDefinitions.size()) : 0;
}

int brimSpriteCollectionData::GetSpriteIdByName(const std::string& name, int defaultValue) {
    auto inst = Inst();
    if (!inst) return defaultValue;
    auto found = inst->spriteNameLookupDict.find(name);
    return found == inst->spriteNameLookupDict.end() ? defaultValue : found->second;
}

std::string brimSpriteCollectionData::GetNameForSpriteID(int id) {
    return id >= 0 && id < Count() ? Inst()->spriteDefinitions[id].name : std::string();
}

brimSliceBorders brimSpriteCollectionData::GetSliceBordersForSrite(int id) {
    return brimSliceBordersCollector::Instance()->GetBordersForID(spriteCollectionName + "+" + GetNameForSpriteID(id));
}

}
