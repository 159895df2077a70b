#pragma once

#include "engine/graphics/Renderer.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

class tmBatchedInstance;

// How an object is drawn together with others.
enum class tmBatchingType {
    None = 0,     // it draws itself
    Dynamic = 1,  // put together anew after every change
    Static = 4,   // put together once and for all
    Skinning = 8, // put together, and free to move all the same
};
DESCRIBE_ENUM(tmBatchingType, None, Dynamic, Static, Skinning)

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
    void SetRoot(Ref<Transform> value) { root = value; }
    Ref<Mesh> GetMesh() const;
    Ref<Material> GetMaterial() const;

    void Batch();
    // Objects that were batched for good stay where they are.
    void Unbatch();
    void Rebuild();
    void MarkMeshModified();
    // Chooses how to batch by the size of the mesh.
    void SetUp();

protected:
    // The copy of a batched object draws itself until it joins a batch of its own.
    void OnAwake() override { SetBatched(false); }
    void OnEnable() override;
    void OnDisable() override { Unbatch(); }

private:
    bool CanLeave() const {
        return batchingType == tmBatchingType::Dynamic || batchingType == tmBatchingType::Skinning;
    }

    tmBatchingType batchingType = tmBatchingType::None;
    Ref<Transform> root;
    Ref<tmBatchedInstance> batchInstance;
    bool batched = false;
    DESCRIBE(tmBatchObject, Component, batchingType, root, batched)
};

}
