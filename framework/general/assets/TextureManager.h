#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"

namespace Engine {
class Texture;
}

namespace Modules::General {

// Loads pictures in the device's own way and may call back on any thread.
class ITextureLoader {
public:
    struct TextureInfo {
        bool exist = false;
        int width = 0, height = 0;
    };
    using Callback = std::function<void(unsigned textureId, unsigned texturePointer)>;

    virtual ~ITextureLoader() = default;
    virtual void Init(Callback callbackLoad, Callback callbackFail) = 0;
    virtual TextureInfo GetInfo(const std::string& imagePath) = 0;
    virtual unsigned LoadTexture(const std::string& imagePath, bool doMipMaps) = 0;
    virtual unsigned LoadTextureAsync(const std::string& imagePath, bool doMipMaps) = 0;
    virtual void ReleaseTexture(unsigned texturePointer) = 0;
    virtual void Deinit() = 0;
};

// Pictures from files, as textures. One that can't be read is a small dark texture.
namespace TextureManager {

void RegisterLoader(std::shared_ptr<ITextureLoader> newLoader);
Engine::Ref<Engine::Texture> LoadTexture(const std::string& imagePath, bool doMipMaps = false);
// Answers a texture at once; it gets the picture and its size later.
Engine::Ref<Engine::Texture> LoadTextureAsync(
    const std::string& imagePath, bool doMipMaps = false, int preloadWidth = 4, int preloadHeight = 4);
// A picture that is still on its way to this texture doesn't arrive any more. The texture itself stays.
void UnloadTexture(Engine::Ref<Engine::Texture> texture);

}

}
