#include "legacy/textures/tmBatchObject.h"

#include "engine/graphics/SkinnedMeshRenderer.h"
#include "legacy/textures/tmBatchingManager.h"
#include "legacy/textures/tmTextureRender.h"

namespace Modules::Legacy {

DESCRIBED(tmBatchObject)

void tmBatchObject::SetBatched(bool value) {
    if (std::exchange(batched, value) == value) return;
    if (auto renderer = GetComponent<Renderer>()) renderer->SetEnabled(!value);
}

Ref<Mesh> tmBatchObject::GetMesh() const {
    if (auto filter = GetComponent<MeshFilter>()) return filter->SharedMesh();
    auto skinned = GetComponent<SkinnedMeshRenderer>();
    return skinned ? skinned->SharedMesh() : Ref<Mesh>();
}

Ref<Material> tmBatchObject::GetMaterial() const {
    auto renderer = GetComponent<Renderer>();
    return renderer ? renderer->SharedMaterial() : Ref<Material>();
}

void tmBatchObject::SetBatchingType(tmBatchingType value) {
    if (batchingType == value) return;
    Unbatch();
    batchingType = value;
    Batch();
}

void tmBatchObject::Batch() {
    if (!IsActiveAndEnabled() || batchingType == tmBatchingType::None || !tmSettings::Instance()->batching) return;
    // A texture render that has something to build calls again when it has done so.
    auto render = GetComponent<tmTextureRenderBase>();
    if (render && (render->ModifiedFlag() || !GetMesh() || !GetMaterial())) return;
    if (auto manager = tmBatchingManager::Needed()) manager->BatchObject(*this, root);
}

void tmBatchObject::Unbatch() {
    if (batchInstance && CanLeave()) batchInstance->Remove(*this);
}

void tmBatchObject::Rebuild() {
    if (CanLeave()) {
        Unbatch();
        Batch();
    }
}

void tmBatchObject::MarkMeshModified() {
    if (batchInstance) batchInstance->SetModified();
}

void tmBatchObject::SetUp() {
    if (GetComponent<SkinnedMeshRenderer>()) return SetBatchingType(tmBatchingType::None);
    if (!GetMesh()) return;
    if (GetMesh()->VertexCount() >= tmBatchingManager::DYNAMIC_BATCHING_LIMIT)
        return SetBatchingType(tmBatchingType::Static);
    SetBatchingType(tmBatchingType::Dynamic);
    root = {};
}

void tmBatchObject::OnEnable() {
    // A texture render does it when it has built the mesh.
    if (CanLeave() && !GetComponent<tmTextureRenderBase>()) Rebuild();
}

}
