#pragma once

#include <optional>

#include "engine/graphics/SkinnedMeshRenderer.h"
#include "legacy/textures/tmManager.h"

namespace Modules::Legacy {

// A texture in an atlas, whatever the platform.
struct tmTextureLink {
    std::string collectionGUID, textureID;
    bool operator==(const tmTextureLink&) const = default;
    DESCRIBE(tmTextureLink, (), collectionGUID, textureID)
};

// Draws from atlases what was made for textures of its own. After a change it is built anew before the frame is drawn.
class tmTextureRenderBase : public Component {
public:
    Ref<Mesh> SourceMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> value) { Change(mesh, value); }
    Ref<Material> SourceMaterial() const { return material; }
    void SetMaterial(Ref<Material> value) { Change(material, value); }
    const tmTextureLink& Main() const { return main; }
    void SetMain(tmTextureLink value);
    const tmTextureLink& Lightmap() const { return lightmap; }
    void SetLightmap(tmTextureLink value);
    // Empty while there is no such atlas.
    Ref<tmTextureCollectionPlatform> MainTexCollection();
    Ref<tmTextureCollectionPlatform> LightmapCollection();
    const tmTextureDefenition* MainTextureDefenition();
    const tmTextureDefenition* LightmapTextureDefenition();
    // By name; nothing happens when the atlas has no such texture.
    void SetMainTextureName(const std::string& name);

    virtual void Rebuild();

protected:
    void OnAwake() override { SetModified(); }
    void OnEnable() override { Retain(); }
    void OnDisable() override { Release(); }
    void SetModified();
    void BuildMesh();
    void UpdateMaterial();
    virtual Ref<Material> MaterialInstance();
    std::string MaterialKey();

private:
    template <class T> void Change(T& field, T value) {
        if (std::exchange(field, value) != value) SetModified();
    }
    void Retain();
    void Release();

    Ref<Mesh> mesh;
    Ref<Material> material;
    tmTextureLink main, lightmap;
    Ref<tmTextureCollectionPlatform> mainTexCollection, lightmapCollection;
    bool isModified = false;
    DESCRIBE(tmTextureRenderBase, Component, mesh, material, main, lightmap)
};

// For ordinary meshes, alone or in a batch.
class tmTextureRender : public tmTextureRenderBase {
public:
    void Rebuild() override;

protected:
    void OnDisable() override;
    DESCRIBE(tmTextureRender, tmTextureRenderBase)
};

// For the meshes that batches are made of.
class tmBatchRender : public tmTextureRenderBase {
public:
    void Rebuild() override { UpdateMaterial(); }
    DESCRIBE(tmBatchRender, tmTextureRenderBase)
};

// For particles, whose place in the atlas stands in their material.
class tmParticleSystemRender : public tmTextureRenderBase {
public:
    void Rebuild() override { UpdateMaterial(); }

protected:
    Ref<Material> MaterialInstance() override;

private:
    std::optional<int> renderQueue;
    DESCRIBE(tmParticleSystemRender, tmTextureRenderBase, renderQueue)
};

}
