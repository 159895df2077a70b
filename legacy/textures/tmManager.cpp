/*
 * Resolves texture collections for a platform and hands out materials and meshes that are shared
 * by key, so that equal requests get one object. The registries are static and belong to no single
 * manager; they hold materials and meshes weakly and drop dead entries at the next request. A
 * collection reports when its atlas comes or goes, and the new texture is then put into the
 * materials that were made with it. Changed renders wait in a queue that is emptied at the scene's
 * layout step.
 */
#include "legacy/textures/tmManager.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/graphics/MeshMemory.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/helpers/EngineClassesExtension.h"
#include "legacy/textures/tmTextureRender.h"

namespace Modules::Legacy {

using General::MaterialExtension::SetLightmapTexture;

DESCRIBED(tmManager)

void tmManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    if (tmSettings::Instance()->isAtlasesPreloadEnabled)
        Preload(tmUtility::GetAllResourceLinks(tmSettings::Instance()->CurrentPlatform()));
}

// The requested platform comes first, then the others in the order of the settings, so that order
// decides which atlas stands in for a missing one.
tmManager::Collection tmManager::GetPlatformCollectionWithFallback(
    const std::string& guid, const tmPlatform& platform) {
    if (guid.empty()) return {};
    if (auto found = GetPlatformCollection(guid, platform)) return found;
    for (const tmPlatform& other : tmSettings::Instance()->texturePlatforms)
        if (auto found = GetPlatformCollection(guid, other)) return found;
    return {};
}

// The key is the guid with the platform's postfix, such as "abc" and "@hd" giving "abc@hd". A miss
// is not remembered, so each further request for it looks among the resources again.
tmManager::Collection tmManager::GetPlatformCollection(const std::string& guid, const tmPlatform& platform) {
    std::string key = tmUtility::PathForPlatform(guid, platform);
    if (auto found = collectionMap.find(key); found != collectionMap.end() && found->second) return found->second;
    auto link = tmUtility::ResourceLinkByGUID(key);
    return link ? collectionMap[key] = link->collection : nullptr;
}

// The space before each number keeps neighbours apart: without it 1 and 23 would read like 12 and
// 3.
std::string tmManager::KeyOf(Rect place) {
    std::string key;
    for (float value : {place.x, place.y, place.width, place.height}) key += " " + Text::From(value);
    return key;
}

// The collections count only when the copy is made; on a match they are ignored, so the key has to
// tell them apart. It must not be empty, because entries that were retired by ClearMaterials have
// an empty key.
bool tmManager::GetSharedMaterial(
    const Material& source, Collection main, Collection lightmap, const std::string& key, Ref<Material>& copy) {
    // Dead entries go first, so that a match below still has its material.
    std::erase_if(materials, [](const auto& each) { return !each.material; });
    for (const auto& shared : materials)
        if (shared.key == key) {
            copy = shared.material.Get();
            return false;
        }
    copy = Duplicate(source);
    if (main) copy->SetMainTexture(main->Atlas());
    if (lightmap) SetLightmapTexture(*copy, lightmap->Atlas());
    // The collections are stored so that ShowAtlas can find this material later; their atlases may
    // not be loaded yet.
    materials.push_back({key, copy, main, lightmap});
    return true;
}

bool tmManager::IsKept(const Mesh& mesh) {
    for (const auto& manager : Scene::FindAll<tmManager>())
        for (const auto& kept : manager->keepImMemoryMeshes)
            if (kept == &mesh) return true;
    return false;
}

// The first caller gets the source itself, changed in place, unless it is kept. A later caller
// with other textures or places has another key and gets a copy with the original coordinates
// restored. With the same key the first result is returned while it lives.
Ref<Mesh> tmManager::MeshInstance(
    Mesh& source, const tmTextureDefenition& main, const tmTextureDefenition* lightmap, bool makeNoLongerReadable) {
    std::string key = "mesh" + std::to_string(source.InstanceId());
    // Another atlas may hold the same texture in another place.
    for (const auto* definition : {&main, lightmap})
        if (definition) key += definition->textureGuid + KeyOf(definition->Target());
    std::erase_if(meshMap, [](const auto& each) { return !each.second; });
    std::erase_if(destroyedMeshes, [](const auto& each) { return !each.second.mesh; });
    if (auto found = meshMap.find(key); found != meshMap.end()) return found->second.Get();
    std::string textures = main.textureName + (lightmap ? lightmap->textureName : "");
    auto changed = destroyedMeshes.find(source.InstanceId());
    bool isChanged = changed != destroyedMeshes.end();
    if (isChanged) Log::Error("duplicate : " + source.Name() + "  " + textures + " vs " + changed->second.textures);
    // Coordinates of such a mesh can't be rewritten, so it is shared as it is. Storing it under
    // the key spares the next caller this path.
    if (!IsReadable(source)) {
        Log::Error("NOT READABLE = " + source.Name());
        meshMap[key] = Ref(&source);
        return &source;
    }

    bool isKept = IsKept(source);
    Ref<Mesh> shared = isKept || isChanged ? Duplicate(source) : Ref(&source);
    // The source already carries the name and coordinates of its first atlas. A mesh "rock" fitted
    // to "stone" is now "rock_stone"; the copy starts from "rock" again, and its coordinates
    // aren't scaled twice.
    if (isChanged) {
        shared->SetName(changed->second.name);
        for (int channel : {0, 1}) shared->SetTexCoords(channel, changed->second.texCoords[channel]);
    } else if (!isKept) {
        // This has to be recorded before the renaming and remapping below, which overwrite the
        // originals.
        destroyedMeshes[source.InstanceId()] = {
            shared, textures, source.Name(), {source.TexCoords(0), source.TexCoords(1)}};
    }
    shared->SetName(shared->Name() + "_" + main.textureName);
    RemapUV(*shared, main, lightmap);
    if (makeNoLongerReadable) MakeUnreadable(*shared);
    meshMap[key] = shared;
    return shared;
}

void tmManager::RemapUV(Mesh& mesh, const tmTextureDefenition& main, const tmTextureDefenition* lightmap) {
    if (!tmSettings::Instance()->rebuildMesh) return;
    auto remap = [&](int channel, Rect target) {
        std::vector<Vector2> places = mesh.TexCoords(channel);
        // Coordinates from 0 to 1 are squeezed into the target. With a target at (0.5, 0) of size
        // (0.25, 0.25), the point (1, 0.5) lands on (0.75, 0.125). A second run would shrink them
        // again.
        for (Vector2& place : places) place = Vector2(target.x, target.y) + target.Size() * place;
        if (!places.empty()) mesh.SetTexCoords(channel, std::move(places));
    };
    remap(0, main.Target());
    if (lightmap) remap(1, lightmap->Target());
}

void tmManager::RegisterModifiedRender(Ref<tmIRebuildable> render) {
    // The static makes the subscription happen once, at the first registration, however many
    // renders follow.
    static const bool isHeard = [] {
        Scene::OnLayout += [] { Flush(); };
        return true;
    }();
    if (isHeard) modifiedRenders.push_back(render);
}

void tmManager::Flush(const std::vector<Ref<tmIRebuildable>>& renders) {
    for (const auto& render : renders) {
        // The entry is removed before the rebuild, so a render that registers again while
        // rebuilding stays queued for the next flush. The argument must not be the queue itself,
        // which shrinks here; the overload without arguments passes a copy.
        if (auto found = std::find(modifiedRenders.begin(), modifiedRenders.end(), render);
            found != modifiedRenders.end())
            modifiedRenders.erase(found);
        if (render) render->Rebuild();
    }
}

void tmManager::PreloadAtlases(const std::vector<Ref<tmResourceCollectionLink>>& links) {
    Preload(tmUtility::GetAllResourceLinksFor(tmSettings::Instance()->CurrentPlatform(), links));
}

void tmManager::Preload(const std::vector<Ref<tmResourceCollectionLink>>& links) {
    for (const auto& link : links) {
        // The lookup leaves empty links for collections that lack this platform.
        if (!link || !link->collection) continue;
        link->collection->LoadTexture();
        CustomDebug::LogFormat("Texture preload for {0}", link->collection->Name());
    }
}

// Entries with a cleared key are served too, since their materials may still be on show. When the
// atlas goes, the texture is emptied so that the materials let go of it.
void tmManager::ShowAtlas(tmTextureCollectionPlatform& collection, bool isLoaded) {
    Ref<Texture> atlas = isLoaded ? collection.Atlas() : Ref<Texture>();
    for (const auto& shared : materials) {
        Ref<Material> material = shared.material.Get();
        if (!material) continue;
        if (shared.main == &collection) material->SetMainTexture(atlas);
        if (shared.lightmap == &collection) SetLightmapTexture(*material, atlas);
    }
}

void tmManager::ClearMaterials() {
    for (auto& shared : materials) shared.key.clear();
}

// The record of changed meshes survives on purpose: those sources still have fitted coordinates,
// and without it the next request would fit them a second time.
void tmManager::Clear() {
    ClearMaterials();
    meshMap.clear();
    collectionMap.clear();
}

}
