#include "legacy/textures/tmTextureRender.h"

#include "engine/assets/Resources.h"
#include "engine/graphics/MeshMemory.h"
#include "engine/scene/SceneObject.h"
#include "legacy/textures/tmBatchObject.h"

namespace Modules::Legacy {

DESCRIBED(tmTextureRenderBase)
DESCRIBED(tmTextureRender)
DESCRIBED(tmBatchRender)
DESCRIBED(tmParticleSystemRender)

void tmTextureRenderBase::SetModifiedFlag(int value) {
    if (value && !modifiedFlag) tmManager::RegisterModifiedRender(this);
    modifiedFlag = value;
}

void tmTextureRenderBase::SetMaterial(Ref<Material> value) {
    if (std::exchange(material, value) == value) return;
    SetModifiedFlag(modifiedFlag | ModifiedMaterial);
    UpdateMaterial();
}

void tmTextureRenderBase::ChangeCollection(
    Ref<tmTextureCollectionPlatform>& field, Ref<tmTextureCollectionPlatform> value, ModifiedFlags places) {
    bool isHeld = holdsAtlases;
    HoldAtlases(false);
    field = value;
    HoldAtlases(isHeld);
    SetModifiedFlag(modifiedFlag | ModifiedMaterial | places);
}

void tmTextureRenderBase::SetMainTexCollectionGUID(const std::string& value) {
    if (std::exchange(mainTexCollectionGUID, value) == value) return;
    ChangeCollection(mainTexCollection, tmManager::GetMainTexPlatformCollection(value), ModifiedUV1);
}

void tmTextureRenderBase::SetLightmapCollectionGUID(const std::string& value) {
    if (std::exchange(lightmapCollectionGUID, value) == value) return;
    ChangeCollection(lightmapCollection, tmManager::GetLightmapPlatformCollection(value), ModifiedUV2);
}

Ref<tmTextureCollectionPlatform> tmTextureRenderBase::MainTexCollection() {
    if (!mainTexCollection)
        if (auto found = tmManager::GetMainTexPlatformCollection(mainTexCollectionGUID))
            ChangeCollection(mainTexCollection, found, ModifiedUV1);
    return mainTexCollection;
}

Ref<tmTextureCollectionPlatform> tmTextureRenderBase::LightmapCollection() {
    if (!lightmapCollection)
        if (auto found = tmManager::GetLightmapPlatformCollection(lightmapCollectionGUID))
            ChangeCollection(lightmapCollection, found, ModifiedUV2);
    return lightmapCollection;
}

void tmTextureRenderBase::FindCollections() {
    MainTexCollection();
    LightmapCollection();
}

void tmTextureRenderBase::SetMainTexCollection(Ref<tmTextureCollectionPlatform> value) {
    if (MainTexCollection() == value) return;
    if (value) mainTexCollectionGUID = tmUtility::PlatformlessPath(value->CollectionGuid());
    ChangeCollection(mainTexCollection, value, ModifiedUV1);
}

void tmTextureRenderBase::SetLightmapCollection(Ref<tmTextureCollectionPlatform> value) {
    if (LightmapCollection() == value) return;
    if (value) lightmapCollectionGUID = tmUtility::PlatformlessPath(value->CollectionGuid());
    ChangeCollection(lightmapCollection, value, ModifiedUV2);
}

const tmTextureDefenition* tmTextureRenderBase::MainTextureDefenition() {
    return MainTexCollection() ? mainTexCollection->GetTextureDefenitionByID(mainTextureID) : nullptr;
}
const tmTextureDefenition* tmTextureRenderBase::LightmapTextureDefenition() {
    return LightmapCollection() ? lightmapCollection->GetTextureDefenitionByID(lightmapTextureID) : nullptr;
}

std::string tmTextureRenderBase::MainTextureName() {
    const auto* definition = MainTextureDefenition();
    return definition ? definition->textureName : "";
}

void tmTextureRenderBase::SetMainTextureName(const std::string& name) {
    const auto* definition = MainTexCollection() ? mainTexCollection->GetTextureDefenitionByName(name) : nullptr;
    if (definition) SetMainTextureID(definition->textureGuid);
}

Ref<Mesh> tmTextureRenderBase::SharedMesh() {
    if (!sharedMesh) {
        FindCollections();
        SetModifiedFlag(modifiedFlag | ModifiedMesh);
        BuildMesh();
    }
    return sharedMesh;
}

Ref<Material> tmTextureRenderBase::SharedMaterial() {
    if (!sharedMaterial) {
        SetModifiedFlag(modifiedFlag | ModifiedMaterial);
        UpdateMaterial();
    }
    return sharedMaterial;
}

Ref<Mesh> tmTextureRenderBase::RenderSharedMesh() const {
    if (auto filter = GetComponent<MeshFilter>()) return filter->SharedMesh();
    auto skinned = GetComponent<SkinnedMeshRenderer>();
    return skinned ? skinned->SharedMesh() : nullptr;
}

void tmTextureRenderBase::SetRenderSharedMesh(Ref<Mesh> value) {
    if (auto filter = GetComponent<MeshFilter>())
        filter->SetSharedMesh(value);
    else if (auto skinned = GetComponent<SkinnedMeshRenderer>())
        skinned->SetSharedMesh(value);
    else
        Owner().AddComponent<MeshFilter>()->SetSharedMesh(value);
}

Ref<Renderer> tmTextureRenderBase::CachedRenderer() {
    if (auto renderer = GetComponent<Renderer>()) return renderer;
    if (sharedMesh && !sharedMesh->BoneWeights().empty()) return Owner().AddComponent<SkinnedMeshRenderer>();
    return Owner().AddComponent<MeshRenderer>();
}

void tmTextureRenderBase::OnAwake() {
    if (!mesh) mesh = RenderSharedMesh();
    SetModifiedFlag(ModifiedMesh | ModifiedMaterial | ModifiedUV1 | ModifiedUV2);
}

void tmTextureRenderBase::OnEnable() {
    FindCollections();
    HoldAtlases(true);
    SetModifiedFlag(modifiedFlag | ModifiedMaterial);
}

void tmTextureRenderBase::HoldAtlases(bool value) {
    if (std::exchange(holdsAtlases, value) == value) return;
    for (const auto& collection : {mainTexCollection, lightmapCollection})
        if (collection) value ? collection->Add(*this) : collection->Remove(*this);
}

void tmTextureRenderBase::Rebuild() {
    FindCollections();
    UpdateMaterial();
    BuildMesh();
}

void tmTextureRenderBase::BuildMesh() {
    constexpr int Flags = ModifiedMesh | ModifiedUV1 | ModifiedUV2;
    bool isWanted = mesh && !mainTextureID.empty() && (modifiedFlag & Flags);
    if (const auto* definition = isWanted ? MainTextureDefenition() : nullptr) {
        sharedMesh = tmManager::MeshInstance(*mesh, *definition, LightmapTextureDefenition());
        SetRenderSharedMesh(sharedMesh);
    }
    SetModifiedFlag(modifiedFlag & ~Flags);
}

void tmTextureRenderBase::UpdateMaterial() {
    if (!(modifiedFlag & ModifiedMaterial)) return;
    if (material) {
        sharedMaterial = MaterialInstance();
        CachedRenderer()->SetSharedMaterial(sharedMaterial);
    }
    SetModifiedFlag(modifiedFlag & ~ModifiedMaterial);
}

std::string tmTextureRenderBase::MaterialKey() {
    return "mat" + std::to_string(material->InstanceId()) +
        (MainTexCollection() ? mainTexCollection->CollectionGuid() : "") +
        (LightmapCollection() ? lightmapCollection->CollectionGuid() : "");
}

bool tmTextureRenderBase::ShareMaterial(const std::string& key, Ref<Material>& copy) {
    if (!tmManager::GetSharedMaterial(*material, MainTexCollection(), LightmapCollection(), key, copy)) return false;
    copy->SetName(material->Name() + "_" + (mainTexCollection ? mainTexCollection->Name() : "") +
        (lightmapCollection ? lightmapCollection->Name() : ""));
    return true;
}

Ref<Material> tmTextureRenderBase::MaterialInstance() {
    Ref<Material> copy;
    ShareMaterial(MaterialKey(), copy);
    return copy;
}

Ref<tmBatchObject> tmTextureRender::BatchObject() {
    auto object = GetComponent<tmBatchObject>();
    return object ? object : Owner().AddComponent<tmBatchObject>();
}

void tmTextureRender::Rebuild() {
    tmTextureRenderBase::Rebuild();
    BatchObject()->Rebuild();
}

void tmTextureRender::OnDisable() {
    if (auto batched = GetComponent<tmBatchObject>()) batched->Unbatch();
    tmTextureRenderBase::OnDisable();
}

void tmBatchRender::Rebuild() {
    UpdateMaterial();
    SetModifiedFlag(0);
}

void tmBatchRender::ReleaseMesh(Ref<Mesh> mesh) {
    auto count = meshRetainCount.find(mesh.InstanceId());
    if (count == meshRetainCount.end() || --count->second > 0) return;
    meshRetainCount.erase(count);
    // One that was made in code can't be read again. It goes with its last holder.
    if (mesh && !Resources::PathOf(*mesh).empty()) Resources::Unload(mesh);
}

void tmBatchRender::OnEnable() {
    Ref<Mesh> mesh = RenderSharedMesh();
    if (!mesh && !meshPath.empty()) SetRenderSharedMesh(mesh = Resources::Load<Mesh>(meshPath));
    if (mesh && !IsReadable(*mesh)) {
        meshPath = Resources::PathOf(*mesh);
        RetainMesh(retained = mesh);
    }
    tmTextureRenderBase::OnEnable();
}

void tmBatchRender::OnDisable() {
    ReleaseMesh(std::exchange(retained, {}));
    tmTextureRenderBase::OnDisable();
}

void tmParticleSystemRender::OnAwake() {
    MainTexCollection();
    HoldAtlases(true);
    tmTextureRenderBase::OnAwake();
}

Ref<Material> tmParticleSystemRender::MaterialInstance() {
    const auto* definition = MainTextureDefenition();
    Rect place = definition ? definition->Target() : Rect{};
    std::string key = MaterialKey() + std::to_string(useRenderQueue ? renderQueue : SourceMaterial()->Queue()) +
        tmManager::KeyOf(place);
    Ref<Material> copy;
    if (ShareMaterial(key, copy)) {
        copy->SetMainTexturePlace({place.x, place.y}, place.Size());
        if (useRenderQueue) copy->SetQueue(renderQueue);
    }
    return copy;
}

}
