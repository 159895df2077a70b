#pragma once

#include "engine/graphics/Renderer.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

class tmBatchObject;

// Keeps corners on whole units.
namespace BRIM_RoundShiftExtentions {

inline Vector2 FloorVector(Vector2 value) { return glm::floor(value); }
inline Vector3 FloorVector(Vector3 value) { return glm::floor(value); }
// Halves go to the even neighbour.
inline Vector3 RoundVector(Vector3 value) { return glm::roundEven(value); }
// How far the object lies from whole units, summed over its parents.
Vector2 RoundShift(const Transform& transform, bool useSelfShift = true);

}

// The size in every direction, mirrored where the vector is.
inline Vector3 WithSigns(float size, Vector3 signs) {
    return glm::mix(Vector3(size), Vector3(-size), glm::lessThan(signs, Vector3(0)));
}

// A component that draws a mesh of its own. Every change goes through it, so that a batch that draws the mesh instead
// learns of it.
class brimBaseMesh : public Component {
public:
    // For whoever wants corners on whole units: off, nothing is shifted, as in all screens so far.
    static inline bool globalDisableRoundShift = true;
    void SetRoundShiftDisabled(bool value);
    Vector3 TotalShift() const { return totalShift; }

    // Made at the first call, with the filter and renderer that show it.
    Mesh& CachedMesh();
    MeshRenderer& CachedRenderer();
    // The batch object beside this component, if there is one.
    Ref<tmBatchObject> BatchObject();
    bool BatchObjectIsActive();

    Ref<Material> CurrentMaterial() { return CachedRenderer().SharedMaterial(); }
    void SetCurrentMaterial(Ref<Material> value);
    int SortingOrder() { return CachedRenderer().SortingOrder(); }
    virtual void SetSortingOrder(int value) { CachedRenderer().SetSortingOrder(value); }
    void MarkMeshModified();
    void MarkMaterialModified();

protected:
    void Update() override;
    void OnDestroy() override;
    virtual void RoundShiftChanged() = 0;
    // The corner as it is drawn.
    Vector3 Shifted(Vector3 vertex) const {
        return isRoundShiftDisabled ? vertex : BRIM_RoundShiftExtentions::FloorVector(vertex) - totalShift;
    }
    // The scale at which a pixel of a picture is one of the screen; 1 when there is no main camera.
    float PixelPerfectScale(float invOrthoSize) const;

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

}
