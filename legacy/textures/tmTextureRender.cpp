#include "legacy/textures/tmTextureRender.h"

#include "engine/assets/Resources.h"
#include "engine/graphics/MeshMemory.h"
#include "engine/scene/SceneObject.h"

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

void tmTextureRenderBase::Change(Atlas& atlas, Ref<tmTextureCollectionPlatform> value) {
    bool isHeld = holdsAtlases;
    HoldAtlases(false);
    atlas.collection = value;
    HoldAtlases(isHeld);
    SetModifiedFlag(modifiedFlag | ModifiedMaterial | atlas.places);
}

void tmTextureRenderBase::SetGUID(Atlas& atlas, const std::string& value) {
    if (std::exchange(atlas.guid, value) != value) Change(atlas, atlas.find(value));
}

Ref<tmTextureCollectionPlatform> tmTextureRenderBase::CollectionOf(Atlas& atlas) {
    if (!atlas.collection)
        if (auto found = atlas.find(atlas.guid)) Change(atlas, found);
    return atlas.collection;
}

void tmTextureRenderBase::SetCollection(Atlas& atlas, Ref<tmTextureCollectionPlatform> value) {
    if (CollectionOf(atlas) == value) return;
    if (value) atlas.guid = tmUtility::PlatformlessPath(value->CollectionGuid());
    Change(atlas, value);
}

const tmTextureDefenition* tmTextureRenderBase::DefenitionOf(Atlas& atlas) {
    return CollectionOf(atlas) ? atlas.collection->GetTextureDefenitionByID(atlas.texture) : nullptr;
}

std::string tmTextureRenderBase::MainTextureName() {
    const auto* definition = MainTextureDefenition();
    return definition ? definition->textureName : "";
}

void tmTextureRenderBase::SetMainTextureName(const std::string& name) {
    const auto* definition = MainTexCollection() ? MainTexCollection()->GetTextureDefenitionByName(name) : nullptr;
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
    for (const auto& collection : {main.collection, lightmap.collection})
        if (collection) value ? collection->Add(*this) : collection->Remove(*this);
}

void tmTextureRenderBase::Rebuild() {
    FindCollections();
    UpdateMaterial();
    BuildMesh();
}

void tmTextureRenderBase::BuildMesh() {
    constexpr int Flags = ModifiedMesh | ModifiedUV1 | ModifiedUV2;
    bool isWanted = mesh && !main.texture.empty() && (modifiedFlag & Flags);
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
        (MainTexCollection() ? main.collection->CollectionGuid() : "") +
        (LightmapCollection() ? lightmap.collection->CollectionGuid() : "");
}

bool tmTextureRenderBase::ShareMaterial(const std::string& key, Ref<Material>& copy) {
    if (!tmManager::GetSharedMaterial(*material, MainTexCollection(), LightmapCollection(), key, copy)) return false;
    copy->SetName(material->Name() + "_" + (main.collection ? main.collection->Name() : "") +
        (lightmap.collection ? lightmap.collection->Name() : ""));
    return true;
}

Ref<Material> tmTextureRenderBase::MaterialInstance() {
    Ref<Material> copy;
    ShareMaterial(MaterialKey(), copy);
    return copy;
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
