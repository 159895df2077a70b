#pragma once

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
    // Whether the object lies where all members do, and is drawn like them.
    bool IsFor(const tmBatchObject& object) const { return key == KeyOf(object, object.Root()); }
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
    // Root, material, type, the camera's layer, the sorting layer and the order in it.
    using Key = std::tuple<std::int32_t, std::int32_t, tmBatchingType, int, int, int>;
    static Key KeyOf(const tmBatchObject& object, Ref<Transform> root);
    // Looks whether a member has changed without telling.
    void Follow();
    void Skin();

    Key key;
    std::vector<Ref<tmBatchObject>> parts, batchedParts;
    std::vector<std::pair<std::int32_t, int>> drawn; // the meshes that were put together, and their versions
    Ref<Mesh> mesh;
    int vertexCount = 0;
    bool isSkinned = false, shouldMove = false, modified = false, isBaked = false;
    DESCRIBE(tmBatchedInstance, Component)
};

// Sorts objects into batches by root, material and kind, and by what lies above what. An object in which one of these
// changes joins another batch before the frame is drawn.
class tmBatchingManager : public General::SingletonBehaviour<tmBatchingManager> {
public:
    // The scene's own manager; empty when there is none.
    static Ref<tmBatchingManager> Instance() { return ManagerOf<tmBatchingManager>(); }

    // Meshes of this size are batched once and for all.
    static constexpr int DYNAMIC_BATCHING_LIMIT = 1024;
    // A batch stays below this.
    static constexpr int VERTEX_LIMIT = 65535;

    // The batch that the object has joined; empty when it can't. Without a root the object of the scene's manager is
    // it, which is made when there is none.
    static Ref<tmBatchedInstance> BatchObject(tmBatchObject& object, Ref<Transform> root = {});
    static void RegisterModifiedBatchedInstance(Ref<tmBatchedInstance> instance);
    // Combines waiting batches until so many vertices are done, and those that can't wait.
    static void Flush(int vertexBudget);
    // Makes the static objects at and below the root into plain meshes and takes the objects themselves away. Those
    // that hold something else stay, without showing their mesh.
    static void StaticBatch(SceneObject& root);
    static void Unbatch(SceneObject& root);

    // Brings every object into its batch, and every batch up to date. Done before each frame is drawn.
    static void FlushAll();

private:
    static inline std::vector<Ref<tmBatchedInstance>> instances, modifiedBatchInstances;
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
