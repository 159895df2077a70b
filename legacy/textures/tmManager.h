#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "legacy/SceneManager.h"
#include "legacy/textures/tmTextureCollection.h"

namespace Modules::Legacy {

// Something that the manager builds anew after a change.
class tmIRebuildable {
public:
    virtual ~tmIRebuildable() = default;
    virtual void Rebuild() = 0;
};

// Finds atlases, and shares the materials and meshes that draw from them for as long as somebody shows them, whichever
// scene that is in. Renders that have changed are built anew before the frame is drawn.
class tmManager : public General::SingletonBehaviour<tmManager> {
public:
    using Collection = Ref<tmTextureCollectionPlatform>;
    static constexpr const char* stramingAssetsDirectory = "tmAtlases";

    // The scene's own manager; empty when there is none.
    static Ref<tmManager> Instance() { return ManagerOf<tmManager>(); }

    // Meshes that others show too: they are copied before they are fitted to an atlas. Every manager's list counts.
    std::vector<Ref<Mesh>> keepImMemoryMeshes;

    // A collection's atlas for the platform in use, else for the first one that has it; empty when none has.
    static Collection GetMainTexPlatformCollection(const std::string& guid) {
        return GetPlatformCollectionWithFallback(guid, tmSettings::Instance()->CurrentPlatform());
    }
    static Collection GetLightmapPlatformCollection(const std::string& guid) {
        return GetPlatformCollectionWithFallback(guid, tmSettings::Instance()->LightmapPlatform());
    }
    static Collection GetPlatformCollectionWithFallback(const std::string& guid, const tmPlatform& platform);
    static Collection GetPlatformCollection(const std::string& guid, const tmPlatform& platform);

    // Sets `copy` to the one copy of the source that everybody gets who asks with the same key. True when it has just
    // been made.
    static bool GetSharedMaterial(
        const Material& source, Collection main, Collection lightmap, const std::string& key, Ref<Material>& copy);
    // The mesh that is drawn from the atlases, shared as well: the source itself, which is changed, or a copy when the
    // source is to be kept or is drawn with other textures already.
    static Ref<Mesh> MeshInstance(Mesh& source, const tmTextureDefenition& main, const tmTextureDefenition* lightmap,
        bool makeNoLongerReadable = false);
    // Tells places in an atlas apart.
    static std::string KeyOf(Rect place);
    static void RemapUV(Mesh& mesh, const tmTextureDefenition& main, const tmTextureDefenition* lightmap);

    static void RegisterModifiedRender(Ref<tmIRebuildable> render);
    static void Flush() { Flush(std::vector(modifiedRenders)); }
    static void Flush(const std::vector<Ref<tmIRebuildable>>& renders);

    // Loads the atlases before anybody draws from them, for the platform in use.
    static void PreloadAtlases(const std::vector<Ref<tmResourceCollectionLink>>& links);
    static void TextureLoadedForCollection(tmTextureCollectionPlatform& collection) { ShowAtlas(collection, true); }
    static void TextureWillUnloadForCollection(tmTextureCollectionPlatform& collection) {
        ShowAtlas(collection, false);
    }
    static void Clear();
    // Whoever asks from now on gets new ones; those that are shown still hear of their atlases.
    static void ClearMaterials();

protected:
    void OnAwake() override;

private:
    struct SharedMaterial {
        std::string key; // empty once nobody else gets it
        Weak<Material> material;
        Collection main, lightmap;
    };
    // What a mesh was like before it was fitted to an atlas itself.
    struct ChangedMesh {
        Weak<Mesh> mesh;
        std::string textures, name;
        std::vector<Vector2> texCoords[2];
    };
    static bool IsKept(const Mesh& mesh);
    static void ShowAtlas(tmTextureCollectionPlatform& collection, bool isLoaded);
    static void Preload(const std::vector<Ref<tmResourceCollectionLink>>& links);

    static inline std::map<std::int32_t, ChangedMesh> destroyedMeshes;
    static inline std::vector<SharedMaterial> materials;
    static inline std::map<std::string, Weak<Mesh>> meshMap;
    static inline std::map<std::string, Collection> collectionMap;
    static inline std::vector<Ref<tmIRebuildable>> modifiedRenders;
    DESCRIBE(tmManager, Engine::Component, keepImMemoryMeshes)
};

}
