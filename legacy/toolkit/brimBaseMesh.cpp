#include "legacy/toolkit/brimBaseMesh.h"

#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "legacy/textures/tmBatchObject.h"

namespace Modules::Legacy {

DESCRIBED(brimBaseMesh)

Mesh& brimBaseMesh::CachedMesh() {
    if (!cachedMesh) {
        cachedMesh = Make<Mesh>();
        CachedRenderer();
        auto filter = GetComponent<MeshFilter>();
        if (!filter) filter = Owner().AddComponent<MeshFilter>();
        filter->SetSharedMesh(cachedMesh);
    }
    return *cachedMesh;
}

MeshRenderer& brimBaseMesh::CachedRenderer() {
    if (!cachedRenderer) cachedRenderer = GetComponent<MeshRenderer>();
    if (!cachedRenderer) cachedRenderer = Owner().AddComponent<MeshRenderer>();
    return *cachedRenderer;
}

Ref<tmBatchObject> brimBaseMesh::BatchObject() {
    if (!std::exchange(batchObjectInitialized, true) && (batchObject = GetComponent<tmBatchObject>()))
        batchObject->ForcedBatching = true;
    return batchObject;
}

bool brimBaseMesh::BatchObjectIsActive() {
    return BatchObject() && batchObject->BatchingType() != tmBatchingType::None;
}

bool brimBaseMesh::UpdateBatchObjectIsActive() {
    bool isActive = cachedMesh && CurrentMaterial();
    if (!BatchObject() || BatchObjectIsActive() == isActive) return false;
    batchObject->SetBatchingType(isActive ? tmBatchingType::Skinning : tmBatchingType::None);
    return true;
}

void brimBaseMesh::SetCurrentMaterial(Ref<Material> value) {
    if (CurrentMaterial() == value) return;
    CachedRenderer().SetSharedMaterial(value);
    MarkMaterialModified();
}

void brimBaseMesh::MarkMaterialModified() {
    if (!UpdateBatchObjectIsActive() && BatchObjectIsActive()) batchObject->Rebuild();
}

void brimBaseMesh::MarkMeshModified() {
    if (!UpdateBatchObjectIsActive() && BatchObjectIsActive()) batchObject->MarkMeshModified();
}

void brimBaseMesh::SetRoundShiftDisabled(bool value) {
    if (std::exchange(isRoundShiftDisabled, value) != value) RoundShiftChanged();
}

void brimBaseMesh::Update() {
    if (globalDisableRoundShift || isRoundShiftDisabled) return;
    if (std::exchange(seenVersion, GetTransform().Version()) == seenVersion) return;
    Vector3 shift(BRIM_RoundShiftExtentions::RoundShift(GetTransform()), 0);
    if (shift != totalShift) totalShift = shift, RoundShiftChanged();
}

void brimBaseMesh::OnDestroy() { Destroy(cachedMesh); }

float brimBaseMesh::PixelPerfectScale(float invOrthoSize) const {
    auto camera = Camera::Main();
    if (!camera) return Log::Error("Main camera not found."), 1;
    float distance = GetTransform().Position().z - camera->GetTransform().Position().z;
    return invOrthoSize *
        (camera->IsOrthographic() ? camera->OrthographicSize() : std::tan(camera->FieldOfView() * Pi / 360) * distance);
}

Vector2 BRIM_RoundShiftExtentions::RoundShift(const Transform& transform, bool useSelfShift) {
    Vector2 sum(0);
    for (const Transform* place = useSelfShift ? &transform : transform.ParentTransform(); place;
         place = place->ParentTransform())
        sum += glm::fract(Vector2(place->LocalPosition()));
    return sum;
}

}
