#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/scene/Component.h"
#include "legacy/textures/tmSettings.h"

namespace Modules::Legacy {

// Where a texture lies in an atlas.
struct tmTextureDefenition {
    std::string textureName, textureGuid;
    std::string assetGuid; // these three are for tools
    std::int64_t originalTimestamp = 0, platformTimestamp = 0;
    Rect uv, offset;
    // The part of the atlas that a mesh made for the single texture is drawn from.
    Rect Target() const {
        return {uv.x + offset.x + offset.width / 2, uv.y + offset.y + offset.height / 2, uv.width + offset.width,
            uv.height + offset.height};
    }
    DESCRIBE(
        tmTextureDefenition, (), textureName, textureGuid, assetGuid, originalTimestamp, platformTimestamp, uv, offset)
};

struct tmAtlasImportSettings {
    int border = 0; // for tools
    bool generateMipMaps = false;
    TextureFormat format = TextureFormat::Rgba32;
    DESCRIBE(tmAtlasImportSettings, (), border, generateMipMaps, format)
};

// An atlas for one platform. It is in memory while somebody draws from it, and until the end of the frame in which the
// last one has gone.
class tmTextureCollectionPlatform : public Engine::Asset {
public:
    const tmTextureDefenition* GetTextureDefenitionByID(const std::string& textureGuid) const;
    const tmTextureDefenition* GetTextureDefenitionByName(const std::string& textureName) const;
    const std::string& CollectionGuid() const { return collectionGuid; }
    Ref<Texture> Atlas() const { return atlas; }
    void SetAtlas(Ref<Texture> value) { atlas = value; }
    const std::string& AssetPath() const { return assetPath; }
    void SetAssetPath(const std::string& value) { assetPath = value; }
    const std::string& AtlasAssetGUID() const { return atlasAssetGUID; }
    void SetAtlasAssetGUID(const std::string& value) { atlasAssetGUID = value; }

    int RetainCount() const { return static_cast<int>(renderRefs.size()); }
    void Add(const Component& render);
    void Remove(const Component& render);
    void LoadTexture();
    // Lets the atlas go at the end of the frame, unless somebody draws from it again.
    void UnloadTexture();

private:
    std::string LoadPath() const;
    void TextureDidLoaded(Ref<Texture> texture);
    void UnloadUnused();

    std::vector<tmTextureDefenition> textureDefenitions;
    std::string collectionGuid;
    tmAtlasImportSettings importSettings;
    bool useStreamingAssets = false;
    std::string assetPath;                 // a resource, or a file in the folder of atlases
    std::string assetGuid, atlasAssetGUID; // these four are for tools
    float forcedScale = -1;
    tmPlatform platform;

    Ref<Texture> atlas;
    std::set<std::int32_t> renderRefs;
    bool isUnloading = false;
    DESCRIBE(tmTextureCollectionPlatform, Engine::Asset, textureDefenitions, assetGuid, collectionGuid, importSettings,
        forcedScale, useStreamingAssets, platform, atlasAssetGUID, assetPath)
};

// Leads from the GUID of a collection, with a platform's mark, to its atlas. It lies in the folder of links.
class tmResourceCollectionLink : public Engine::Asset {
public:
    Ref<tmTextureCollectionPlatform> collection;
    DESCRIBE(tmResourceCollectionLink, Engine::Asset, collection)
};

namespace tmUtility {

// Empty when there is none.
Ref<tmResourceCollectionLink> ResourceLinkByGUID(const std::string& guid);
// The links of one platform for every collection, or for those that the given links name. Empty for a collection that
// the platform doesn't have.
std::vector<Ref<tmResourceCollectionLink>> GetAllResourceLinks(const tmPlatform& platform);
std::vector<Ref<tmResourceCollectionLink>> GetAllResourceLinksFor(
    const tmPlatform& platform, const std::vector<Ref<tmResourceCollectionLink>>& links);

}

}
