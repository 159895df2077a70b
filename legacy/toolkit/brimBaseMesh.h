#pragma once

#include "engine/graphics/Renderer.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

class tmBatchObject;

// A component that draws a mesh of its own. Every change goes through it, so that a batch that draws the mesh instead
// learns of it.
class brimBaseMesh : public Component {
public:
    // For whoever wants corners on whole units: off, nothing is shifted, as in all screens so far.
    static inline bool globalDisableRoundShift = true;
    void SetRoundShiftDisabled(bool value);

    // Made at the first call, with the filter and renderer that show it.
    Mesh& CachedMesh();
    MeshRenderer& CachedRenderer();
    // The batch object beside this component, if there is one.
    Ref<tmBatchObject> BatchObject();
    bool BatchObjectIsActive();

    Ref<Material> CurrentMaterial() { return CachedRenderer().SharedMaterial(); }
    void SetCurrentMaterial(Ref<Material> value);
    int SortingOrder() { return CachedRenderer().SortingOrder(); }
    void SetSortingOrder(int value) { CachedRenderer().SetSortingOrder(value); }
    void MarkMeshModified();

protected:
    void Update() override;
    void OnDestroy() override;
    virtual void RoundShiftChanged() = 0;
    // The corner as it is drawn.
    Vector3 Shifted(Vector3 vertex) const { return isRoundShiftDisabled ? vertex : glm::floor(vertex) - totalShift; }

    bool isRoundShiftDisabled = true;
    Vector3 totalShift{0};

private:
    // True when the batch object has just joined or left.
    bool UpdateBatchObjectIsActive();

    Ref<Mesh> cachedMesh;
    Ref<MeshRenderer> cachedRenderer;
    Ref<tmBatchObject> batchObject;
    bool batchObjectInitialized = false;
    int seenVersion = -1;
    DESCRIBE(brimBaseMesh, Component, isRoundShiftDisabled)
};

// How far the object lies from whole units, summed over its parents.
Vector2 RoundShift(const Transform& transform, bool useSelfShift = true);

}
