#include "legacy/textures/tmManager.h"

#include "engine/scene/Scene.h"
#include "framework/general/helpers/EngineClassesExtension.h"
#include "legacy/textures/tmTextureRender.h"

namespace Modules::Legacy {

using General::MaterialExtension::SetLightmapTexture;

void tmManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    Scene::OnLayout += Bind(this, static_cast<void (tmManager::*)()>(&tmManager::Flush));
    if (!tmSettings::Instance()->isAtlasesPreloadEnabled) return;
    std::set<std::string> guids;
    for (const std::string& path : Resources::List(tmSettings::ResourceFolder.substr(0, tmSettings::ResourceFolder.size() - 1))) {
        std::string name = tmUtility::PlatformlessPath(path.substr(path.rfind('/') + 1));
        if (name.starts_with(tmSettings::ResourceLinkPrefix)) guids.insert(name.substr(tmSettings::ResourceLinkPrefix.size()));
    }
    PreloadAtlases(guids);
}

void tmManager::OnDestroy() {
    Scene::OnLayout -= Bind(this, static_cast<void (tmManager::*)()>(&tmManager::Flush));
    SingletonBehaviour::OnDestroy();
}

tmManager::Collection tmManager::GetPlatformCollectionWithFallback(const std::string& guid, const tmPlatform& platform) {
    if (guid.empty()) return {};
    if (auto found = GetPlatformCollection(guid, platform)) return found;
    for (const tmPlatform& other : tmSettings::Instance()->texturePlatforms)
        if (auto found = GetPlatformCollection(guid, other)) return found;
    return {};
}

tmManager::Collection tmManager::GetPlatformCollection(const std::string& guid, const tmPlatform& platform) {
    std::string key = tmUtility::PathForPlatform(guid, platform);
    if (auto found = collectionMap.find(key); found != collectionMap.end() && found->second) return found->second;
    std::string path = std::string(tmSettings::ResourceFolder) + std::string(tmSettings::ResourceLinkPrefix) + key;
    if (!Resources::Has(path)) return {};
    auto collection = Resources::Load<tmTextureCollectionPlatform>(path);
    if (collection) collectionMap[key] = collection;
    return collection;
}

bool tmManager::GetSharedMaterial(const Material& source, Collection main, Collection lightmap, const std::string& key, Ref<Material>& copy) {
    SharedMaterial& shared = materialMap[key];
    bool isNew = !shared.material;
    if (isNew) {
        shared = {Duplicate(source), main, lightmap};
        if (main) shared.material->SetMainTexture(main->Atlas());
        if (lightmap) SetLightmapTexture(*shared.material, lightmap->Atlas());
    }
    copy = shared.material;
    return isNew;
}

Ref<Mesh> tmManager::MeshInstance(const Mesh& source, const tmTextureDefenition& main, const tmTextureDefenition* lightmap) {
    Ref<Mesh>& shared = meshMap["mesh" + std::to_string(source.InstanceId()) + main.textureGuid + (lightmap ? lightmap->textureGuid : "")];
    if (!shared) {
        shared = Duplicate(source);
        shared->SetName(source.Name() + "_" + main.textureName);
        RemapUV(*shared, main, lightmap);
    }
    return shared;
}

void tmManager::RemapUV(Mesh& mesh, const tmTextureDefenition& main, const tmTextureDefenition* lightmap) {
    if (!tmSettings::Instance()->rebuildMesh) return;
    auto remap = [&](int channel, Rect target) {
        std::vector<Vector2> places = mesh.TexCoords(channel);
        for (Vector2& place : places) place = Vector2(target.x, target.y) + target.Size() * place;
        if (!places.empty()) mesh.SetTexCoords(channel, std::move(places));
    };
    remap(0, main.Target());
    if (lightmap) remap(1, lightmap->Target());
}

void tmManager::Flush() { Flush(std::vector(modifiedRenders)); }

void tmManager::Flush(const std::vector<Ref<tmTextureRenderBase>>& renders) {
    for (const auto& render : renders) {
        if (auto found = std::find(modifiedRenders.begin(), modifiedRenders.end(), render); found != modifiedRenders.end()) modifiedRenders.erase(found);
        if (render) render->Rebuild();
    }
}

void tmManager::PreloadAtlases(const std::set<std::string>& guids) {
    for (const std::string& guid : guids) {
        auto collection = GetMainTexPlatformCollection(guid);
        if (!collection) continue;
        collection->LoadTexture();
        CustomDebug::LogFormat("Texture preload for {0}", collection->Name());
    }
}

void tmManager::TextureLoadedForCollection(tmTextureCollectionPlatform& collection) {
    for (auto& [key, shared] : materialMap) {
        if (!shared.material) continue;
        if (shared.main == &collection) shared.material->SetMainTexture(collection.Atlas());
        if (shared.lightmap == &collection) SetLightmapTexture(*shared.material, collection.Atlas());
    }
}

void tmManager::TextureWillUnloadForCollection(tmTextureCollectionPlatform& collection) {
    for (auto& [key, shared] : materialMap) {
        if (!shared.material) continue;
        if (shared.main == &collection) shared.material->SetMainTexture({});
        if (shared.lightmap == &collection) SetLightmapTexture(*shared.material, {});
    }
}

void tmManager::Clear() {
    materialMap.clear();
    meshMap.clear();
    collectionMap.clear();
}

}
