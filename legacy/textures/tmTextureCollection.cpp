#include "legacy/textures/tmTextureCollection.h"

#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "legacy/textures/TextureCache.h"
#include "legacy/textures/tmManager.h"

namespace Modules::Legacy {

const tmTextureDefenition* tmTextureCollectionPlatform::GetTextureDefenitionByID(const std::string& textureGuid) const {
    for (const auto& definition : textureDefenitions)
        if (definition.textureGuid == textureGuid) return &definition;
    return nullptr;
}

const tmTextureDefenition* tmTextureCollectionPlatform::GetTextureDefenitionByName(const std::string& textureName) const {
    for (const auto& definition : textureDefenitions)
        if (definition.textureName == textureName) return &definition;
    return nullptr;
}

void tmTextureCollectionPlatform::Add(const Component& render) {
    if (renderRefs.insert(render.InstanceId()).second && renderRefs.size() == 1) LoadTexture();
}

void tmTextureCollectionPlatform::Remove(const Component& render) {
    if (!renderRefs.erase(render.InstanceId()) || !renderRefs.empty()) return;
    if (!tmSettings::Instance()->isAtlasesUnloadEnabled || std::exchange(isUnloading, true)) return;
    Scene::OnFrameEnded += Bind(this, &tmTextureCollectionPlatform::UnloadUnused);
}

std::string tmTextureCollectionPlatform::LoadPath() const {
    return useStreamingAssets ? (Application::StreamingAssetsFolder() / tmManager::stramingAssetsDirectory / assetPath).string() : assetPath;
}

void tmTextureCollectionPlatform::LoadTexture() {
    if (atlas) return;
    auto source = useStreamingAssets ? TextureDataSource::StreamingAssets : TextureDataSource::Resources;
    if (tmSettings::Instance()->isImmediateTextureLoadEnabled) TextureDidLoaded(TextureCache::LoadTexture(LoadPath(), source, importSettings.format, importSettings.generateMipMaps));
    else TextureCache::LoadTextureAsync(LoadPath(), source, importSettings.format, importSettings.generateMipMaps, Bind(this, &tmTextureCollectionPlatform::TextureDidLoaded));
}

void tmTextureCollectionPlatform::TextureDidLoaded(Ref<Texture> texture) {
    atlas = texture;
    if (auto manager = tmManager::InstanceIfExist()) manager->TextureLoadedForCollection(*this);
}

void tmTextureCollectionPlatform::UnloadUnused() {
    Scene::OnFrameEnded -= Bind(this, &tmTextureCollectionPlatform::UnloadUnused);
    isUnloading = false;
    if (!renderRefs.empty()) return;
    if (auto manager = tmManager::InstanceIfExist()) manager->TextureWillUnloadForCollection(*this);
    atlas = {};
    TextureCache::UnloadTexture(LoadPath());
}

}
