#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/general/SingletonBehaviour.h"
#include "legacy/textures/tmBatchObject.h"

namespace Modules::Legacy {

// Draws the meshes of many objects as one. A skinned one follows its members wherever they move; else a member that has
// moved shows it when the batch is next combined.
class tmBatchedInstance : public Component {
public:
    static inline Event<tmBatchedInstance&> OnActivated, OnDisabled;

    const std::vector<Ref<tmBatchObject>>& Parts() const { return parts; }
    // Those that are in the mesh now, from the farthest to the nearest.
    const std::vector<Ref<tmBatchObject>>& BatchedParts() const { return batchedParts; }
    Ref<Mesh> GetMesh() const { return mesh; }
    int VertexCount() const;
    bool CanAdd(const tmBatchObject& object) const;
    void Add(tmBatchObject& object);
    void Remove(tmBatchObject& object);
    bool ForcedBatching() const;
    // The mesh is combined anew before the frame is drawn.
    void SetModified();
    void Recombine();
    // Everybody draws alone again.
    void Clear();

protected:
    void OnEnable() override { OnActivated(*this); }
    void OnDisable() override { OnDisabled(*this); }
    void OnDestroy() override;

private:
    friend class tmBatchingManager;
    void Skin();

    std::vector<Ref<tmBatchObject>> parts, batchedParts;
    Ref<Mesh> mesh;
    bool isSkinned = false, modified = false, isBaked = false;
    DESCRIBE(tmBatchedInstance, Component)
};

// Sorts objects into batches by root, material and kind.
class tmBatchingManager : public General::SingletonBehaviour<tmBatchingManager> {
public:
    // A batch stays below this.
    static constexpr int VERTEX_LIMIT = 65535;

    // The batch that the object has joined; empty when it can't. Without a root the manager's own object is it.
    Ref<tmBatchedInstance> BatchObject(tmBatchObject& object, Ref<Transform> root = {});
    void RegisterModifiedBatchedInstance(Ref<tmBatchedInstance> instance);
    // Combines waiting batches until so many vertices are done, and those that can't wait.
    void Flush(int vertexBudget);
    // Makes the static objects below the root into plain meshes and takes the objects themselves away.
    void StaticBatch(SceneObject& root);
    void Unbatch(SceneObject& root);

protected:
    void OnAwake() override;
    void OnDestroy() override;

private:
    void FlushAll();
    std::map<std::string, std::vector<Ref<tmBatchedInstance>>> batchTable;
    std::vector<Ref<tmBatchedInstance>> modifiedBatchInstances;
    DESCRIBE(tmBatchingManager, Engine::Component)
};

// Divides an area into cells, so that objects are batched only with their neighbours.
class tmDynamicGridParentAssigner : public Component {
public:
    void RebuildCells();

private:
    Ref<Transform> extentsMarker; // its place and scale mark the area
    Ref<Transform> gridRoot;
    int xCols = 1, yCols = 1;
    DESCRIBE(tmDynamicGridParentAssigner, Component, extentsMarker, gridRoot, xCols, yCols)
};

}
