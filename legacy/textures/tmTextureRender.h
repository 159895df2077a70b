#pragma once

#include <map>

#include "engine/graphics/SkinnedMeshRenderer.h"
#include "legacy/textures/tmBatchObject.h"
#include "legacy/textures/tmManager.h"

namespace Modules::Legacy {

// Draws from atlases what was made for textures of its own. After a change it is built anew before the frame is drawn.
// Atlases and textures are named by GUIDs that are the same for every platform.
class tmTextureRenderBase : public Component, public tmIRebuildable {
public:
    // What the next rebuild has to make.
    enum ModifiedFlags { ModifiedMesh = 1, ModifiedMaterial = 2, ModifiedUV1 = 4, ModifiedUV2 = 8 };
    int ModifiedFlag() const { return modifiedFlag; }
    void SetModifiedFlag(int value);

    Ref<Mesh> SourceMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> value) { Change(mesh, value, ModifiedMesh); }
    // A new material is shown at once.
    Ref<Material> SourceMaterial() const { return material; }
    void SetMaterial(Ref<Material> value);

    const std::string& MainTexCollectionGUID() const { return main.guid; }
    void SetMainTexCollectionGUID(const std::string& value) { SetGUID(main, value); }
    const std::string& LightmapCollectionGUID() const { return lightmap.guid; }
    void SetLightmapCollectionGUID(const std::string& value) { SetGUID(lightmap, value); }
    const std::string& MainTextureID() const { return main.texture; }
    void SetMainTextureID(const std::string& value) { Change(main.texture, value, ModifiedMaterial | ModifiedUV1); }
    const std::string& LightmapTextureID() const { return lightmap.texture; }
    void SetLightmapTextureID(const std::string& value) {
        Change(lightmap.texture, value, ModifiedMaterial | ModifiedUV2);
    }

    // Empty while there is no such atlas.
    Ref<tmTextureCollectionPlatform> MainTexCollection() { return CollectionOf(main); }
    void SetMainTexCollection(Ref<tmTextureCollectionPlatform> value) { SetCollection(main, value); }
    Ref<tmTextureCollectionPlatform> LightmapCollection() { return CollectionOf(lightmap); }
    void SetLightmapCollection(Ref<tmTextureCollectionPlatform> value) { SetCollection(lightmap, value); }
    const tmTextureDefenition* MainTextureDefenition() { return DefenitionOf(main); }
    const tmTextureDefenition* LightmapTextureDefenition() { return DefenitionOf(lightmap); }
    // Empty, and nothing happens, when the atlas has no such texture.
    std::string MainTextureName();
    void SetMainTextureName(const std::string& name);

    // What is drawn from the atlases, made when it is missing.
    Ref<Mesh> SharedMesh();
    Ref<Material> SharedMaterial();
    // The mesh that the object shows.
    Ref<Mesh> RenderSharedMesh() const { return ShownMesh(Owner()); }
    void SetRenderSharedMesh(Ref<Mesh> value);
    // Added when the object has none.
    Ref<Renderer> CachedRenderer();

    void Rebuild() override;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override { HoldAtlases(false); }
    // Atlases stay in memory while somebody holds them.
    void HoldAtlases(bool value);
    void BuildMesh();
    void UpdateMaterial();
    virtual Ref<Material> MaterialInstance();
    std::string MaterialKey();
    // The manager's copy for the key; true when it has just been made.
    bool ShareMaterial(const std::string& key, Ref<Material>& copy);

private:
    template <class T> void Change(T& field, const T& value, int flags) {
        if (field == value) return;
        SetModifiedFlag(modifiedFlag | flags);
        field = value;
    }
    // A texture in an atlas, which another one has elsewhere.
    struct Atlas {
        Ref<tmTextureCollectionPlatform> (*find)(const std::string& guid);
        ModifiedFlags places;
        std::string guid{}, texture{};
        Ref<tmTextureCollectionPlatform> collection{};
    };
    void Change(Atlas& atlas, Ref<tmTextureCollectionPlatform> value);
    void SetGUID(Atlas& atlas, const std::string& value);
    Ref<tmTextureCollectionPlatform> CollectionOf(Atlas& atlas);
    void SetCollection(Atlas& atlas, Ref<tmTextureCollectionPlatform> value);
    const tmTextureDefenition* DefenitionOf(Atlas& atlas);
    // Before anything is built: whoever finds one on the way needs another material.
    void FindCollections() {
        CollectionOf(main);
        CollectionOf(lightmap);
    }

    Ref<Mesh> mesh;
    Ref<Material> material;
    Atlas main{&tmManager::GetMainTexPlatformCollection, ModifiedUV1},
        lightmap{&tmManager::GetLightmapPlatformCollection, ModifiedUV2};
    Ref<Mesh> sharedMesh;
    Ref<Material> sharedMaterial;
    int modifiedFlag = 0;
    bool holdsAtlases = false;
    DESCRIBE(tmTextureRenderBase, Component, mesh, material, Engine::Named(main.guid, "mainTexCollectionGUID"),
        Engine::Named(main.texture, "mainTextureID"), Engine::Named(lightmap.guid, "lightmapCollectionGUID"),
        Engine::Named(lightmap.texture, "lightmapTextureID"))
};

// For ordinary meshes, alone or in a batch.
class tmTextureRender : public tmTextureRenderBase {
public:
    // Added when the object has none.
    Ref<tmBatchObject> BatchObject() { return Owner().NeedComponent<tmBatchObject>(); }
    void Rebuild() override;

protected:
    void OnDisable() override;
    DESCRIBE(tmTextureRender, tmTextureRenderBase)
};

// For the meshes that batches are made of.
class tmBatchRender : public tmTextureRenderBase {
public:
    void Rebuild() override;
    // An unreadable mesh that several may show is unloaded when the last one is disabled, and read again when one comes
    // back.
    static void RetainMesh(Ref<Mesh> mesh) { meshRetainCount[mesh.InstanceId()]++; }
    static void ReleaseMesh(Ref<Mesh> mesh);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline std::map<std::int32_t, int> meshRetainCount;
    Ref<Mesh> retained;
    std::string meshPath;
    DESCRIBE(tmBatchRender, tmTextureRenderBase)
};

// For particles, whose place in the atlas stands in their material. It holds its atlas for as long as it exists.
class tmParticleSystemRender : public tmTextureRenderBase {
public:
    bool UseRenderQueue() const { return useRenderQueue; }
    int RenderQueue() const { return renderQueue; }

protected:
    void OnAwake() override;
    void OnEnable() override {}
    void OnDisable() override {}
    void OnDestroy() override { HoldAtlases(false); }
    Ref<Material> MaterialInstance() override;

private:
    bool useRenderQueue = false;
    int renderQueue = 0;
    DESCRIBE(tmParticleSystemRender, tmTextureRenderBase, useRenderQueue, renderQueue)
};

}
