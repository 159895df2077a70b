/*
 * Keeps an atlas loaded while renders use it and finds the links that lead to collections. The
 * first render to join starts the load, and the last to leave plans an unload for the end of the
 * frame, which a new load cancels. After loading and before unloading, the manager is told, so
 * that shared materials follow. The link functions translate resource names into guids and look
 * these up for one platform.
 */
#include "legacy/textures/tmTextureCollection.h"

#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "legacy/textures/TextureCache.h"
#include "legacy/textures/tmManager.h"

namespace Modules::Legacy {

DESCRIBED(tmTextureDefenition)
DESCRIBED(tmAtlasImportSettings)
DESCRIBED(tmTextureCollectionPlatform)
DESCRIBED(tmResourceCollectionLink)

const tmTextureDefenition* tmTextureCollectionPlatform::GetTextureDefenitionByID(const std::string& textureGuid) const {
    // The first match wins, and the pointer leads into the list, so it must not outlive a change
    // of that list.
    for (const auto& definition : textureDefenitions)
        if (definition.textureGuid == textureGuid) return &definition;
    return nullptr;
}

const tmTextureDefenition* tmTextureCollectionPlatform::GetTextureDefenitionByName(
    const std::string& textureName) const {
    for (const auto& definition : textureDefenitions)
        if (definition.textureName == textureName) return &definition;
    return nullptr;
}

void tmTextureCollectionPlatform::Add(const Component& render) {
    // A render that joins twice counts once, and only the step from none to one starts a load.
    if (renderRefs.insert(render.InstanceId()).second && renderRefs.size() == 1) LoadTexture();
}

void tmTextureCollectionPlatform::Remove(const Component& render) {
    // A render that never joined erases nothing and so can't trigger an unload.
    if (renderRefs.erase(render.InstanceId()) && renderRefs.empty()) UnloadTexture();
}

void tmTextureCollectionPlatform::UnloadTexture() {
    // The exchange comes last, so the flag is set only when an unload is really planned, and a
    // second call doesn't subscribe again. Waiting for the frame's end keeps the atlas when one
    // render leaves and another joins in the same frame.
    if (!tmSettings::Instance()->isAtlasesUnloadEnabled || !atlas || std::exchange(isUnloading, true)) return;
    Scene::OnFrameEnded += Bind(this, &tmTextureCollectionPlatform::UnloadUnused);
}

std::string tmTextureCollectionPlatform::LoadPath() const {
    return useStreamingAssets
        ? (Application::StreamingAssetsFolder() / tmManager::stramingAssetsDirectory / assetPath).string()
        : assetPath;
}

void tmTextureCollectionPlatform::LoadTexture() {
    // A planned unload is called off first, even if the atlas is still there; otherwise it would
    // stay subscribed.
    if (std::exchange(isUnloading, false))
        Scene::OnFrameEnded -= Bind(this, &tmTextureCollectionPlatform::UnloadUnused);
    if (atlas) return;
    auto source = useStreamingAssets ? TextureDataSource::StreamingAssets : TextureDataSource::Resources;
    if (tmSettings::Instance()->isImmediateTextureLoadEnabled)
        TextureDidLoaded(
            TextureCache::LoadTexture(LoadPath(), source, importSettings.format, importSettings.generateMipMaps));
    else
        TextureCache::LoadTextureAsync(LoadPath(), source, importSettings.format, importSettings.generateMipMaps,
            Bind(this, &tmTextureCollectionPlatform::TextureDidLoaded));
}

void tmTextureCollectionPlatform::TextureDidLoaded(Ref<Texture> texture) {
    // The atlas must be set before the manager is told, because the manager reads it from this
    // collection.
    atlas = texture;
    tmManager::TextureLoadedForCollection(*this);
}

void tmTextureCollectionPlatform::UnloadUnused() {
    Scene::OnFrameEnded -= Bind(this, &tmTextureCollectionPlatform::UnloadUnused);
    // Cleared before the early return, so that a later unload can be planned again.
    isUnloading = false;
    if (!renderRefs.empty() || !atlas) return;
    // The materials let go of the atlas before the cache unloads it.
    tmManager::TextureWillUnloadForCollection(*this);
    atlas = {};
    TextureCache::UnloadTexture(LoadPath());
}

static std::vector<Ref<tmResourceCollectionLink>> LinksFor(
    const tmPlatform& platform, const std::vector<std::string>& names) {
    // The set merges the names of one collection on several platforms: "tmabc@hd" and "tmabc@qhd"
    // both become "abc", which yields a single link for "abc@fhd" when that platform is asked for.
    // Collections without a link for it leave an empty entry in the result.
    std::set<std::string> guids;
    for (const std::string& name : names)
        guids.insert(Text::Replace(tmUtility::PlatformlessPath(name), tmSettings::ResourceLinkPrefix, ""));
    std::vector<Ref<tmResourceCollectionLink>> links;
    for (const std::string& guid : guids) links.push_back(tmUtility::ResourceLinkByGUID(guid + platform.postfix));
    return links;
}

// Expects the guid with its postfix already attached; "abc@hd" is sought at
// "tmResources/tmabc@hd". A missing link gives an empty reference.
Ref<tmResourceCollectionLink> tmUtility::ResourceLinkByGUID(const std::string& guid) {
    std::string path = std::string(tmSettings::ResourceFolder) + std::string(tmSettings::ResourceLinkPrefix) + guid;
    return Resources::Has(path) ? Resources::Load<tmResourceCollectionLink>(path) : nullptr;
}

std::vector<Ref<tmResourceCollectionLink>> tmUtility::GetAllResourceLinks(const tmPlatform& platform) {
    std::vector<std::string> names;
    for (const std::string& path :
        Resources::List(tmSettings::ResourceFolder.substr(0, tmSettings::ResourceFolder.size() - 1)))
        names.push_back(path.substr(path.rfind('/') + 1));
    return LinksFor(platform, names);
}

// The given links may belong to another platform, since only their names are used to find the
// matching ones.
std::vector<Ref<tmResourceCollectionLink>> tmUtility::GetAllResourceLinksFor(
    const tmPlatform& platform, const std::vector<Ref<tmResourceCollectionLink>>& links) {
    std::vector<std::string> names;
    for (const auto& link : links)
        if (link) names.push_back(link->Name());
    return LinksFor(platform, names);
}

}
