#include "legacy/textures/tmBatchObject.h"

#include "legacy/textures/tmBatchingManager.h"
#include "legacy/textures/tmTextureRender.h"

namespace Modules::Legacy {

DESCRIBED(tmBatchObject)

const tmBatchObject::Neighbours& tmBatchObject::Look() const {
    const auto& all = Owner().Components();
    if (neighbours.count != all.size() || neighbours.last != all.back()->InstanceId())
        neighbours = {all.size(), all.back()->InstanceId(), GetComponent<Renderer>(), GetComponent<MeshFilter>(),
            GetComponent<SkinnedMeshRenderer>(), GetComponent<tmTextureRenderBase>()};
    return neighbours;
}

void tmBatchObject::SetBatched(bool value) {
    if (std::exchange(batched, value) == value) return;
    if (auto renderer = OwnRenderer()) renderer->SetEnabled(!value);
}

Ref<Mesh> ShownMesh(const SceneObject& object) {
    if (auto filter = object.GetComponent<MeshFilter>()) return filter->SharedMesh();
    auto skinned = object.GetComponent<SkinnedMeshRenderer>();
    return skinned ? skinned->SharedMesh() : Ref<Mesh>();
}

const Ref<Mesh>& tmBatchObject::GetMesh() const {
    static const Ref<Mesh> none;
    const auto& [count, last, renderer, filter, skinned, render] = Look();
    return filter ? filter->SharedMesh() : skinned ? skinned->SharedMesh() : none;
}

Ref<Material> tmBatchObject::GetMaterial() const {
    const auto& renderer = OwnRenderer();
    return renderer ? renderer->SharedMaterial() : Ref<Material>();
}

int tmBatchObject::CountVertices() const {
    auto mesh = GetMesh();
    return mesh ? mesh->VertexCount() : 0;
}

void tmBatchObject::SetBatchingType(tmBatchingType value) {
    if (batchingType == value) return;
    Unbatch();
    batchingType = value;
    Batch();
}

bool tmBatchObject::CanBatch() const {
    if (!IsActiveAndEnabled() || batchingType == tmBatchingType::None || !tmSettings::Instance()->batching)
        return false;
    // A texture render has to build the mesh first.
    const auto& render = Look().render;
    return !render || (render->IsActiveAndEnabled() && !render->ModifiedFlag() && GetMesh() && GetMaterial());
}

void tmBatchObject::Batch() {
    isAlone = false;
    if (CanBatch()) tmBatchingManager::BatchObject(*this, root);
}

void tmBatchObject::Unbatch() {
    isAlone = true;
    if (batchInstance) batchInstance->Remove(*this);
}

void tmBatchObject::Rebuild() {
    Unbatch();
    isAlone = false;
    Follow();
}

void tmBatchObject::Follow() {
    if (batchingType == tmBatchingType::None && GetComponent<tmISkinned>()) batchingType = tmBatchingType::Skinning;
    const auto& renderer = OwnRenderer();
    bool isSeen =
        renderer && (batched || renderer->IsEnabled()) && renderer->SharedMaterial() && GetMesh() && CanBatch();
    if (batchInstance && (!isSeen || !batchInstance->IsFor(*this))) batchInstance->Remove(*this);
    // A static one draws itself until somebody batches it.
    if (isSeen && !batchInstance && !isAlone && batchingType != tmBatchingType::Static) Batch();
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
    static const bool isHeard = [] {
        Scene::OnLayout += &tmBatchingManager::FlushAll;
        return true;
    }();
    isAlone = false;
    if (isHeard) enabled.push_back(this);
}

void tmBatchObject::OnDisable() {
    Unbatch();
    std::erase(enabled, Ref(this));
}

}
