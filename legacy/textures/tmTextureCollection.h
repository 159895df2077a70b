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
    Rect uv, offset;
    // The part of the atlas that a mesh made for the single texture is drawn from.
    Rect Target() const { return {uv.x + offset.x + offset.width / 2, uv.y + offset.y + offset.height / 2, uv.width + offset.width, uv.height + offset.height}; }
    DESCRIBE(tmTextureDefenition, (), textureName, textureGuid, uv, offset)
};

struct tmAtlasImportSettings {
    bool generateMipMaps = false;
    TextureFormat format = TextureFormat::Rgba32;
    DESCRIBE(tmAtlasImportSettings, (), generateMipMaps, format)
};

// An atlas for one platform. It is in memory while somebody draws from it, and until the end of the frame in which the last
// one has gone.
class tmTextureCollectionPlatform : public Engine::Asset {
public:
    const tmTextureDefenition* GetTextureDefenitionByID(const std::string& textureGuid) const;
    const tmTextureDefenition* GetTextureDefenitionByName(const std::string& textureName) const;
    const std::string& CollectionGuid() const { return collectionGuid; }
    Ref<Texture> Atlas() const { return atlas; }

    int RetainCount() const { return static_cast<int>(renderRefs.size()); }
    void Add(const Component& render);
    void Remove(const Component& render);
    void LoadTexture();

private:
    std::string LoadPath() const;
    void TextureDidLoaded(Ref<Texture> texture);
    void UnloadUnused();

    std::vector<tmTextureDefenition> textureDefenitions;
    std::string collectionGuid;
    tmAtlasImportSettings importSettings;
    bool useStreamingAssets = false;
    std::string assetPath; // a resource, or a file in the folder of atlases

    Ref<Texture> atlas;
    std::set<std::int32_t> renderRefs;
    bool isUnloading = false;
    DESCRIBE(tmTextureCollectionPlatform, Engine::Asset, textureDefenitions, collectionGuid, importSettings, useStreamingAssets, assetPath)
};

}
