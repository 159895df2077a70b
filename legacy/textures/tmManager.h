#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "framework/general/SingletonBehaviour.h"
#include "legacy/textures/tmTextureCollection.h"

namespace Modules::Legacy {

class tmTextureRenderBase;

// Finds atlases, and shares the materials and meshes that draw from them. Renders that have changed are built anew before
// the frame is drawn.
class tmManager : public General::SingletonBehaviour<tmManager> {
public:
    using Collection = Ref<tmTextureCollectionPlatform>;
    static constexpr const char* stramingAssetsDirectory = "tmAtlases";

    // For the platform in use, else for any that has it; empty when none has.
    Collection GetMainTexPlatformCollection(const std::string& guid) { return GetPlatformCollectionWithFallback(guid, tmSettings::Instance()->CurrentPlatform()); }
    Collection GetLightmapPlatformCollection(const std::string& guid) { return GetPlatformCollectionWithFallback(guid, tmSettings::Instance()->LightmapPlatform()); }
    Collection GetPlatformCollectionWithFallback(const std::string& guid, const tmPlatform& platform);
    Collection GetPlatformCollection(const std::string& guid, const tmPlatform& platform);

    // The same copy for everybody who asks with the same key. True when it has just been made.
    bool GetSharedMaterial(const Material& source, Collection main, Collection lightmap, const std::string& key, Ref<Material>& copy);
    // A copy of the mesh that is drawn from the atlases, shared as well.
    Ref<Mesh> MeshInstance(const Mesh& source, const tmTextureDefenition& main, const tmTextureDefenition* lightmap);
    static void RemapUV(Mesh& mesh, const tmTextureDefenition& main, const tmTextureDefenition* lightmap);

    void RegisterModifiedRender(Ref<tmTextureRenderBase> render) { modifiedRenders.push_back(render); }
    void Flush();
    void Flush(const std::vector<Ref<tmTextureRenderBase>>& renders);

    // Loads the atlases before anybody draws from them.
    void PreloadAtlases(const std::set<std::string>& guids);
    void TextureLoadedForCollection(tmTextureCollectionPlatform& collection);
    void TextureWillUnloadForCollection(tmTextureCollectionPlatform& collection);
    void Clear();

protected:
    void OnAwake() override;
    void OnDestroy() override;

private:
    struct SharedMaterial {
        Ref<Material> material;
        Collection main, lightmap;
    };
    std::map<std::string, SharedMaterial> materialMap;
    std::map<std::string, Ref<Mesh>> meshMap;
    std::map<std::string, Collection> collectionMap;
    std::vector<Ref<tmTextureRenderBase>> modifiedRenders;
    DESCRIBE(tmManager, Engine::Component)
};

}
