#include "framework/general/assets/TextureManager.h"

#include <map>
#include <mutex>

#include "engine/core/MainThread.h"
#include "engine/graphics/Texture.h"
#include "framework/general/assets/AssetLink.h"

namespace Modules::General::TextureManager {

using Engine::Ref;
using Engine::Texture;

namespace {

std::shared_ptr<ITextureLoader> externalLoader;
bool isInitialized = false, isLoaderInUse = false;

std::recursive_mutex loadingLock;                 // a loader may answer while it is still being asked
std::map<unsigned, Ref<Texture>> loadingTextures; // by the loader's id
std::vector<Ref<Texture>> readingTextures;        // waiting for a file

Ref<Texture> TakeLoading(unsigned id) {
    std::lock_guard guard(loadingLock);
    auto found = loadingTextures.find(id);
    if (found == loadingTextures.end()) return {};
    Ref<Texture> texture = found->second;
    loadingTextures.erase(found);
    return texture;
}

void Initialize() {
    if (std::exchange(isInitialized, true) || !externalLoader) return;
    isLoaderInUse = true;
    // A texture belongs to the main thread, wherever the loader calls from.
    externalLoader->Init(
        [](unsigned id, unsigned pointer) {
            Engine::MainThread::Run([=] {
                if (Ref<Texture> texture = pointer ? TakeLoading(id) : Ref<Texture>())
                    texture->SetNativeHandle(pointer);
            });
        },
        [](unsigned id, unsigned) { TakeLoading(id); });
}

Ref<Texture> Placeholder(bool doMipMaps) {
    auto texture = Engine::Make<Texture>(4, 4, Engine::TextureFormat::Rgba32, doMipMaps);
    texture->SetPixels(std::vector<Engine::Color32>(16));
    return texture;
}

}

void RegisterLoader(std::shared_ptr<ITextureLoader> newLoader) {
    if (!newLoader) return;
    if (std::exchange(isLoaderInUse, false)) externalLoader->Deinit();
    externalLoader = std::move(newLoader);
    isInitialized = false;
}

Ref<Texture> LoadTexture(const std::string& imagePath, bool doMipMaps) {
    Initialize();
    if (externalLoader) {
        auto info = externalLoader->GetInfo(imagePath);
        unsigned handle = info.exist ? externalLoader->LoadTexture(imagePath, doMipMaps) : 0;
        return handle ? Texture::OverNative(handle, info.width, info.height) : Placeholder(doMipMaps);
    }
    auto texture = Placeholder(doMipMaps);
    AssetStreaming reader(imagePath);
    if (auto request = reader.GetWWW()) texture->Decode(request.Body());
    return texture;
}

Ref<Texture> LoadTextureAsync(const std::string& imagePath, bool doMipMaps, int, int) {
    Initialize();
    if (externalLoader) {
        auto info = externalLoader->GetInfo(imagePath);
        std::lock_guard guard(loadingLock);
        unsigned id = info.exist ? externalLoader->LoadTextureAsync(imagePath, doMipMaps) : 0;
        return id ? loadingTextures[id] = Texture::OverNative(id, info.width, info.height) : Placeholder(doMipMaps);
    }
    auto texture = Placeholder(doMipMaps);
    readingTextures.push_back(texture);
    AssetStreaming(imagePath).GetWWWAsync([texture](Engine::WebRequest request) {
        if (std::erase(readingTextures, texture) && texture && request) texture->Decode(request.Body());
    });
    return texture;
}

void UnloadTexture(Ref<Texture> texture) {
    if (!texture) return;
    std::erase(readingTextures, texture);
    if (!externalLoader) return;
    unsigned handle = texture->NativeHandle();
    TakeLoading(handle);
    if (handle && texture->IsForeign()) externalLoader->ReleaseTexture(handle);
}

}
