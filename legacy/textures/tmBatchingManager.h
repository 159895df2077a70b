#pragma once

#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "framework/general/assets/AssetLink.h"
#include "legacy/SceneManager.h"
#include "legacy/textures/tmBatchObject.h"

namespace Modules::Legacy {

// Draws the meshes of many objects as one. A skinned one follows its members wherever they move; else a member that has
// moved shows it when the batch is next combined.
class tmBatchedInstance : public Component {
public:
    static inline EventOf<tmBatchedInstance, tmBatchedInstance&> OnActivated, OnDisabled;
    EventOf<tmBatchedInstance> OnDestroyEvent;

    const std::vector<Ref<tmBatchObject>>& Parts() const { return parts; }
    // Those that are in the mesh now, from the farthest to the nearest.
    const std::vector<Ref<tmBatchObject>>& BatchedParts() const { return batchedParts; }
    Ref<Mesh> GetMesh();
    void SetMesh(Ref<Mesh> value);
    Ref<Material> SharedMaterial() const { return GetComponent<Renderer>()->SharedMaterial(); }
    void SetSharedMaterial(Ref<Material> value) { GetComponent<Renderer>()->SetSharedMaterial(value); }
    // Exact once the mesh is combined: until then a member's own mesh may have changed.
    int VertexCount() const { return vertexCount; }
    bool CanAdd(const tmBatchObject& object) const;
    bool TryAdd(tmBatchObject& object);
    void Add(tmBatchObject& object);
    void Remove(tmBatchObject& object);
    bool ForcedBatching() const;
    // The mesh is combined anew before the frame is drawn.
    bool Modified() const { return modified; }
    void SetModified();
    void Recombine();
    // Lets everybody draw alone again.
    void Clear();
    // Takes a batch without a root of its own nearer, until it is next combined.
    void UpdatePosition(float distance);

protected:
    // The copy of a batch draws nothing: the copies of its members join another one.
    void OnAwake() override { SetMesh({}); }
    void OnEnable() override { OnActivated(*this); }
    void OnDisable() override { OnDisabled(*this); }
    void OnDestroy() override;

private:
    friend class tmBatchingManager;
    void Skin();

    std::vector<Ref<tmBatchObject>> parts, batchedParts;
    Ref<Mesh> mesh;
    int vertexCount = 0;
    bool isSkinned = false, shouldMove = false, modified = false, isBaked = false;
    DESCRIBE(tmBatchedInstance, Component)
};

// Sorts objects into batches by root, material and kind, and by what lies above what. An object in which one of these
// changes joins another batch before the frame is drawn.
class tmBatchingManager : public General::SingletonBehaviour<tmBatchingManager> {
public:
    // The scene's own manager; empty when there is none. Needed makes one then.
    static Ref<tmBatchingManager> Instance() { return InstanceIfExist(); }
    static Ref<tmBatchingManager> Needed() { return FindOrMake<tmBatchingManager>(); }

    // Meshes of this size are batched once and for all.
    static constexpr int DYNAMIC_BATCHING_LIMIT = 1024;
    // A batch stays below this.
    static constexpr int VERTEX_LIMIT = 65535;

    // The batch that the object has joined; empty when it can't. Without a root the manager's own object is it.
    Ref<tmBatchedInstance> BatchObject(tmBatchObject& object, Ref<Transform> root = {});
    void RegisterModifiedBatchedInstance(Ref<tmBatchedInstance> instance);
    // Combines waiting batches until so many vertices are done, and those that can't wait.
    void Flush(int vertexBudget);
    // Makes the static objects at and below the root into plain meshes and takes the objects themselves away. Those
    // that hold something else stay, without showing their mesh.
    void StaticBatch(SceneObject& root);
    void Unbatch(SceneObject& root);

protected:
    void OnAwake() override;
    void OnDestroy() override;

private:
    void FlushAll();
    void MoveChangedObjects();
    // Root, material, whether it is skinned, the camera's layer, the sorting layer and the order in it.
    using Key = std::tuple<std::int32_t, std::int32_t, bool, int, int, int>;
    static Key KeyOf(const tmBatchObject& object, std::int32_t root);
    std::map<Key, std::vector<Ref<tmBatchedInstance>>> batchTable;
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

// Leads to the scene whose static objects were batched beforehand.
class tmStaticBatchedSceneObject : public Component {
public:
    const General::AssetLink& StaticLink() const { return staticLink; }

private:
    General::AssetLink staticLink;
    DESCRIBE(tmStaticBatchedSceneObject, Component, staticLink)
};

}
