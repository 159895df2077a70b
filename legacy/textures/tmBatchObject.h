#pragma once

#include <vector>

#include "engine/graphics/SkinnedMeshRenderer.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

class tmBatchedInstance;
class tmTextureRenderBase;

// How an object is drawn together with others.
enum class tmBatchingType {
    None = 0,     // it draws itself
    Dynamic = 1,  // put together anew after every change
    Static = 4,   // put together once and for all
    Skinning = 8, // put together, and free to move all the same
};
DESCRIBE_ENUM(tmBatchingType, None, Dynamic, Static, Skinning)

// The mesh that the object shows, if any.
Ref<Mesh> ShownMesh(const SceneObject& object);

// What draws a mesh of its own: a batch object beside it skins that unless another type is set.
class tmISkinned {
public:
    virtual ~tmISkinned() = default;
};

// Lets the mesh of its object be drawn together with others of the same material.
class tmBatchObject : public Component {
public:
    // Its batch is drawn anew in the same frame, whatever that costs.
    bool ForcedBatching = false;

    // True while a batch draws the mesh; the object's own renderer is off then.
    bool Batched() const { return batched; }
    void SetBatched(bool value);
    tmBatchingType BatchingType() const { return batchingType; }
    void SetBatchingType(tmBatchingType value);
    Ref<tmBatchedInstance> BatchInstance() const { return batchInstance; }
    void SetBatchInstance(Ref<tmBatchedInstance> value) { batchInstance = value; }
    // Only objects with the same root share a batch.
    Ref<Transform> Root() const { return root; }
    void SetRoot(Ref<Transform> value) { root = value; }
    const Ref<Mesh>& GetMesh() const;
    const Ref<Renderer>& OwnRenderer() const { return Look().renderer; }
    Ref<Material> GetMaterial() const;
    // How many corners a batch could draw now: none of a mesh that can't be read, so that its object draws itself.
    int CountVertices() const;

    void Batch();
    // It draws itself until it is batched or enabled again.
    void Unbatch();
    void Rebuild();
    void MarkMeshModified();
    // Chooses how to batch by the size of the mesh.
    void SetUp();
    // Joins the batch where it belongs now, or leaves for good. Done for all that are enabled before the frame is
    // drawn.
    void Follow();
    static const std::vector<Ref<tmBatchObject>>& Enabled() { return enabled; }

protected:
    // The copy of a batched object draws itself until it joins a batch of its own.
    void OnAwake() override { SetBatched(false); }
    void OnEnable() override;
    void OnDisable() override;

private:
    // Whether there is something that a batch could draw.
    bool CanBatch() const;

    // What lies beside this, looked for again once the object has got or lost a component.
    struct Neighbours {
        std::size_t count = 0;
        std::int32_t last = 0;
        Ref<Renderer> renderer;
        Ref<MeshFilter> filter;
        Ref<SkinnedMeshRenderer> skinned;
        Ref<tmTextureRenderBase> render;
    };
    const Neighbours& Look() const;

    static inline std::vector<Ref<tmBatchObject>> enabled;
    tmBatchingType batchingType = tmBatchingType::None;
    Ref<Transform> root;
    Ref<tmBatchedInstance> batchInstance;
    bool batched = false, isAlone = false;
    mutable Neighbours neighbours;
    DESCRIBE(tmBatchObject, Component, batchingType, root, batched)
};

}
