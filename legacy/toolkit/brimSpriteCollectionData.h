#pragma once

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/graphics/Material.h"
#include "framework/general/helpers/SerializableDictionary.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "legacy/textures/brimSystem.h"
#include "legacy/toolkit/Anchor.h"

namespace Modules::Legacy {

ENUMERATION(PhysicsEngine, Physics3D, Physics2D)
ENUMERATION(ColliderType, Unset, None, Box, Mesh, Custom)
// How the picture was turned when it was packed.
ENUMERATION(FlipMode, None, Brim, PackerCW)

// One sprite of a collection, ready to be drawn.
struct brimSpriteDefinition {
    std::string name;
    // Centre and size, without and with the transparent edge that was cut off.
    std::array<Vector3, 2> boundsData{}, untrimmedBoundsData{};
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uvs;
    std::vector<int> indices;
    Vector2 texelSize{1}; // units for each pixel of the picture
    int materialId = 0;
    bool complexGeometry = false; // more than one rectangle
    FlipMode flipped = FlipMode::None;

    PhysicsEngine physicsEngine = PhysicsEngine::Physics3D;
    ColliderType colliderType = ColliderType::Unset;
    std::vector<Vector3> colliderVertices;                    // centre and half size of a box, or the corners
    std::vector<int> colliderIndicesFwd, colliderIndicesBack; // the second for mirrored sprites
    bool colliderConvex = false;
    std::vector<std::vector<Vector2>> polygonCollider2D, edgeCollider2D;

    Ref<Material> materialInst;

    // The size of the picture in pixels, without the edge that was cut off.
    Vector2 PixelSize() const { return Vector2(boundsData[1]) / texelSize; }
    // The middle of its first pixel, where nothing beside it in the texture shines through.
    Vector2 Paint() const;

    DESCRIBE(brimSpriteDefinition, (), name, boundsData, untrimmedBoundsData, positions, normals, tangents, uvs,
        indices, texelSize, materialId, complexGeometry, flipped, physicsEngine, colliderType, colliderVertices,
        colliderIndicesFwd, colliderIndicesBack, colliderConvex, polygonCollider2D, edgeCollider2D)
};

// A part of the collection's texture, in pixels, that becomes a sprite. Without a size it is the whole.
struct brimSpriteRegion {
    std::string name;
    Rect region;
    Anchor anchor = Anchor::MiddleCenter;
    ColliderType collider = ColliderType::Unset;
    DESCRIBE(brimSpriteRegion, (), name, region, anchor, collider)
};

// Widths of the edges that keep their size when a sprite is stretched, as parts of the sprite.
struct brimSliceBorders {
    float borderTop = 0.5f, borderBottom = 0.5f, borderLeft = 0.5f, borderRight = 0.5f;
    DESCRIBE(brimSliceBorders, (), borderTop, borderBottom, borderLeft, borderRight)
};

// The borders of all sprites, by "collection+sprite".
class brimSliceBordersCollector : public General::ScriptableSingleton<brimSliceBordersCollector> {
public:
    using NameToBorderPair = General::SerializablePair<std::string, brimSliceBorders>;
    using NameToBorderDictionary = General::SerializableDictionary<NameToBorderPair, std::string, brimSliceBorders>;

    // Halves for an unknown sprite.
    brimSliceBorders GetBordersForID(const std::string& id) const {
        const brimSliceBorders* found = borders.Find(id);
        return found ? *found : brimSliceBorders();
    }

    NameToBorderDictionary borders;
    DESCRIBE(brimSliceBordersCollector, Engine::Asset, borders)
};

// An asset that has a variant for each platform of the toolkit: { "4x": "Sprites/Menu4x" }. Without variants it is its
// own; one that isn't named, as in { "4x": "" }, is none. What has been looked for once is kept in `loaded`, also when
// it is missing.
template <class T> Ref<T> FindPlatformInstance(
    T& asset, const std::map<std::string, std::string>& platforms, std::optional<Ref<T>>& loaded) {
    if (loaded) return *loaded;
    auto first =
        std::find_if(platforms.begin(), platforms.end(), [](const auto& each) { return !each.second.empty(); });
    if (first == platforms.end()) return &asset;
    auto found = platforms.find(brimSystem::CurrentPlatform());
    if (found == platforms.end() || found->second.empty()) {
        Log::Warning("failed to find platform by guid!");
        found = first;
    }
    return loaded.emplace(Resources::Load<T>(found->second));
}

// Sprites that share their textures. Either the definitions are given, or regions of one texture from which they are
// made.
class brimSpriteCollectionData : public Engine::Asset {
public:
    static inline EventOf<brimSpriteCollectionData, brimSpriteCollectionData&> OnSpriteCollectionInitialize;
    static constexpr const char* internalResourcePrefix = brimSystem::InternalResourcePrefix;
    static Ref<brimSpriteCollectionData> FromTexture(
        Ref<Texture> texture, std::vector<brimSpriteRegion> regions, float unitsPerPixel = 1);
    ~brimSpriteCollectionData() override;

    // The variant for the current platform, ready to draw; empty when its file is missing.
    Ref<brimSpriteCollectionData> Inst();
    const std::vector<brimSpriteDefinition>& SpriteDefinitions() const { return spriteDefinitions; }
    // Another one for another collection, and when its sprites have been cut anew, since their texture had come late
    // and has another size.
    using State = std::array<std::int32_t, 3>;
    static State StateOf(const Ref<brimSpriteCollectionData>& collection) {
        auto inst = collection ? collection->Inst() : collection;
        return {inst.InstanceId(), inst ? inst->cuts : 0};
    }
    int Count();
    // Of several sprites with one name the last is found.
    int GetSpriteIdByName(const std::string& name, int defaultValue = 0);
    std::string GetNameForSpriteID(int id);
    brimSliceBorders GetSliceBordersForSrite(int id);

    // The material that takes the place of one of the collection's own; empty when it isn't one of them.
    Ref<Material> MaterialInstOf(Ref<Material> material) const;

    // Who draws from the collection, each counted once. One that never woke goes without a word.
    void AddRetainCount(const Component& component) { renderRefs.insert(&component); }
    void RemoveRetainCount(const Component& component) { renderRefs.erase(&component); }
    int RetainCount() const {
        return static_cast<int>(
            std::count_if(renderRefs.begin(), renderRefs.end(), [](const auto& each) { return bool(each); }));
    }

    std::string spriteCollectionName;
    bool premultipliedAlpha = false;
    int version = 3;
    float invOrthoSize = 0, halfTargetHeight = 960; // of the camera for which the sprites were made, if there was one

private:
    void Init();
    void MakeTextures();
    void MakeMaterials();
    void MakeDefinition(const brimSpriteRegion& region);

    std::vector<brimSpriteDefinition> spriteDefinitions;
    Ref<Texture> texture;
    std::vector<brimSpriteRegion> regions;
    float unitsPerPixel = 1;
    std::vector<Ref<Material>> materials;
    bool needMaterialInstance = true;
    // Textures made of pictures take the place of the materials' own ones: of files in the asset, or of others by their
    // path, which may have a size until they are there.
    std::vector<Ref<TextAsset>> pngTextures;
    std::vector<std::string> streamingTextures;
    std::vector<int> widthTextures, heightTextures;
    std::vector<int> materialPngTextureId;
    FilterMode textureFilterMode = FilterMode::Bilinear;
    bool textureMipMaps = false, textureLoadAsync = false;
    std::map<std::string, std::string> platforms;

    std::optional<Ref<brimSpriteCollectionData>> platformSpecificData;
    std::vector<Ref<Material>> materialInsts;
    std::vector<Ref<Texture>> textureInsts;
    std::map<std::string, int> spriteNameLookupDict;
    std::unordered_set<Ref<const Component>> renderRefs;
    int cuts = 0; // of the sprites from their texture
    Vector2 cutSize{0};
    DESCRIBE(brimSpriteCollectionData, Engine::Asset, spriteCollectionName, premultipliedAlpha, version, invOrthoSize,
        halfTargetHeight, spriteDefinitions, texture, regions, unitsPerPixel, materials, needMaterialInstance,
        pngTextures, streamingTextures, widthTextures, heightTextures, materialPngTextureId, textureFilterMode,
        textureMipMaps, textureLoadAsync, platforms)
};

// For collections that may be missing.
namespace brimSpriteCollectionDataRetainCount {

inline void AddRetain(Ref<brimSpriteCollectionData> collection, const Component& component) {
    if (collection) collection->AddRetainCount(component);
}
inline void RemoveRetain(Ref<brimSpriteCollectionData> collection, const Component& component) {
    if (collection) collection->RemoveRetainCount(component);
}

}

}
