#pragma once

#include <string>

#include "engine/device/WebRequest.h"
#include "engine/graphics/Texture.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Where a texture comes from: an address, a resource, or a file, usually one of the streaming assets.
enum class TextureDataSource { WWW = 1, Resources, StreamingAssets };

enum class TextureState { NotLoaded, Loading, Loaded };

// What the cache knows of a path.
struct TextureProvider {
    TextureDataSource source;
    TextureState state = TextureState::NotLoaded;
    Ref<Texture> texture;
    RoutineHandle loading;
    WebRequest download; // the last one from an address
    bool IsLoaded() const { return state == TextureState::Loaded; }
    bool InProgress() const { return state == TextureState::Loading; }
};

// Loads every texture once and shares it until it is unloaded. A path keeps the source it was first asked with.
namespace TextureCache {

using Answer = Callback<void(Ref<Texture>)>;

// Empty for what can't be loaded, and for an address that hasn't been loaded yet.
Ref<Texture> LoadTexture(const std::string& path, TextureDataSource source,
    TextureFormat format = TextureFormat::Rgba32, bool doMipMaps = false);
// Calls back with the texture, or an empty handle when it can't be loaded; inside the call when it is there already.
void LoadTextureAsync(
    const std::string& path, TextureDataSource source, TextureFormat format, bool doMipMaps, Answer callback);
// Whoever still waits isn't called any more.
void UnloadTexture(const std::string& path);
void UnloadTexture(Ref<Texture> texture);
const TextureProvider& GetProviderForPath(const std::string& path, TextureDataSource source);
bool HasIncompleteDownloads();
// The path for the set of pictures in use, whose name takes the place of "2x" and "4x".
std::string PlatformPath(const std::string& path);

}

// The cache's own way to read files.
namespace TextureHelper {

// Multiplies the colours by their alpha.
Ref<Texture> LoadImageToTexture(
    const std::string& path, bool doMipMaps = false, TextureFormat format = TextureFormat::Rgba32);
// Calls back before it returns.
void LoadImageToTextureAsync(const std::string& path, const TextureCache::Answer& callback, bool doMipMaps = false,
    TextureFormat format = TextureFormat::Rgba32);

// How native loaders number formats.
enum class Format { Format_RGBA32 = 0, Format_RGB16 = 8, Format_A8 = 16 };
Format TextureFormatToInternal(TextureFormat format);

}

}
