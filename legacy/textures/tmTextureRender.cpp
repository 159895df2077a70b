#include "legacy/textures/tmTextureRender.h"

#include "engine/core/Text.h"
#include "engine/scene/SceneObject.h"
#include "legacy/textures/tmBatchObject.h"

namespace Modules::Legacy {

void tmTextureRenderBase::SetModified() {
    if (isModified) return;
    if (auto manager = tmManager::Instance()) isModified = true, manager->RegisterModifiedRender(this);
}

Ref<tmTextureCollectionPlatform> tmTextureRenderBase::MainTexCollection() {
    auto manager = tmManager::Instance();
    if (!mainTexCollection && manager) mainTexCollection = manager->GetMainTexPlatformCollection(main.collectionGUID);
    return mainTexCollection;
}

Ref<tmTextureCollectionPlatform> tmTextureRenderBase::LightmapCollection() {
    auto manager = tmManager::Instance();
    if (!lightmapCollection && manager) lightmapCollection = manager->GetLightmapPlatformCollection(lightmap.collectionGUID);
    return lightmapCollection;
}

const tmTextureDefenition* tmTextureRenderBase::MainTextureDefenition() { return MainTexCollection() ? mainTexCollection->GetTextureDefenitionByID(main.textureID) : nullptr; }
const tmTextureDefenition* tmTextureRenderBase::LightmapTextureDefenition() {
    return LightmapCollection() ? lightmapCollection->GetTextureDefenitionByID(lightmap.textureID) : nullptr;
}

void tmTextureRenderBase::Retain() {
    if (MainTexCollection()) mainTexCollection->Add(*this);
    if (LightmapCollection()) lightmapCollection->Add(*this);
    SetModified();
}

void tmTextureRenderBase::Release() {
    if (mainTexCollection) mainTexCollection->Remove(*this);
    if (lightmapCollection) lightmapCollection->Remove(*this);
}

void tmTextureRenderBase::SetMain(tmTextureLink value) {
    if (main == value) return;
    Release();
    main = std::move(value), mainTexCollection = {};
    if (IsActiveAndEnabled()) Retain();
    SetModified();
}

void tmTextureRenderBase::SetLightmap(tmTextureLink value) {
    if (lightmap == value) return;
    Release();
    lightmap = std::move(value), lightmapCollection = {};
    if (IsActiveAndEnabled()) Retain();
    SetModified();
}

void tmTextureRenderBase::SetMainTextureName(const std::string& name) {
    const auto* definition = MainTexCollection() ? mainTexCollection->GetTextureDefenitionByName(name) : nullptr;
    if (definition) SetMain({main.collectionGUID, definition->textureGuid});
}

void tmTextureRenderBase::Rebuild() {
    UpdateMaterial();
    BuildMesh();
}

void tmTextureRenderBase::BuildMesh() {
    auto filter = GetComponent<MeshFilter>();
    auto skinned = GetComponent<SkinnedMeshRenderer>();
    if (!mesh && filter) mesh = filter->SharedMesh();
    if (!mesh && skinned) mesh = skinned->SharedMesh();
    const auto* definition = MainTextureDefenition();
    if (!mesh || !definition) return;
    Ref<Mesh> shared = tmManager::Instance()->MeshInstance(*mesh, *definition, LightmapTextureDefenition());
    if (skinned) return skinned->SetSharedMesh(shared);
    if (!filter) filter = Owner().AddComponent<MeshFilter>();
    filter->SetSharedMesh(shared);
}

void tmTextureRenderBase::UpdateMaterial() {
    isModified = false;
    auto renderer = GetComponent<Renderer>();
    if (!renderer) renderer = Owner().AddComponent<MeshRenderer>();
    if (material && tmManager::Instance()) renderer->SetSharedMaterial(MaterialInstance());
}

std::string tmTextureRenderBase::MaterialKey() {
    return "mat" + std::to_string(material->InstanceId()) + (MainTexCollection() ? mainTexCollection->CollectionGuid() : "") + (LightmapCollection() ? lightmapCollection->CollectionGuid() : "");
}

Ref<Material> tmTextureRenderBase::MaterialInstance() {
    Ref<Material> copy;
    tmManager::Instance()->GetSharedMaterial(*material, MainTexCollection(), LightmapCollection(), MaterialKey(), copy);
    return copy;
}

void tmTextureRender::Rebuild() {
    tmTextureRenderBase::Rebuild();
    if (auto batched = GetComponent<tmBatchObject>()) batched->Rebuild();
}

void tmTextureRender::OnDisable() {
    if (auto batched = GetComponent<tmBatchObject>()) batched->Unbatch();
    tmTextureRenderBase::OnDisable();
}

Ref<Material> tmParticleSystemRender::MaterialInstance() {
    const auto* definition = MainTextureDefenition();
    Rect place = definition ? definition->Target() : Rect{0, 0, 1, 1};
    int queue = renderQueue.value_or(SourceMaterial()->Queue());
    std::string key = MaterialKey() + std::to_string(queue);
    for (float value : {place.x, place.y, place.width, place.height}) key += Text::From(value) + " ";
    Ref<Material> copy;
    if (tmManager::Instance()->GetSharedMaterial(*SourceMaterial(), MainTexCollection(), LightmapCollection(), key, copy)) {
        copy->SetMainTexturePlace({place.x, place.y}, place.Size());
        copy->SetQueue(queue);
    }
    return copy;
}

}
