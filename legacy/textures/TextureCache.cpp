#include "legacy/textures/TextureCache.h"

#include <map>

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "framework/general/assets/TextureManager.h"
#include "framework/general/helpers/AsyncOperationExtension.h"
#include "framework/general/helpers/CallbackCache.h"
#include "legacy/textures/brimSystem.h"

namespace Modules::Legacy::TextureCache {

namespace {

std::map<std::string, TextureProvider> providers;
General::CallbackCache<Ref<Texture>> waiting;

TextureProvider& ProviderOf(const std::string& path, TextureDataSource source) {
    return providers.try_emplace(path, TextureProvider{source}).first->second;
}

void Finish(const std::string& path, Ref<Texture> texture, bool isLoaded = true) {
    TextureProvider& provider = providers.at(path);
    provider.loading = {};
    provider.texture = texture;
    provider.state = isLoaded ? TextureState::Loaded : TextureState::NotLoaded;
    waiting.Call(path, texture);
}

Ref<Texture> FromAnswer(const std::string& path, const WebRequest& request, const std::filesystem::path& file) {
    auto texture = Make<Texture>(1, 1);
    std::string error = request.IsNetworkError() ? request.Error()
        : request.Status() >= 400                ? "status " + std::to_string(request.Status())
                                                 : std::string();
    if (error.empty()) {
        bool isPicture = texture->Decode(Files::Read(file));
        Files::Delete(file);
        if (isPicture) return texture;
    }
    Log::Error("Can't download texture by url : " + path + "\n" + (error.empty() ? "this is no picture" : error));
    Destroy(texture);
    return {};
}

}

Ref<Texture> LoadTexture(const std::string& path, TextureDataSource source, TextureFormat format, bool doMipMaps) {
    TextureProvider& provider = ProviderOf(path, source);
    if (provider.source == TextureDataSource::WWW) {
        if (provider.state != TextureState::Loaded) Log::Error("TextureProviderWWW.Load : cant load instatly from WWW");
        return provider.texture;
    }
    if (provider.state == TextureState::Loaded && provider.texture) return provider.texture;
    // Whoever waits for the same texture gets this one.
    General::AsyncOperationExtension::StopRoutine(provider.loading);
    Finish(path,
        provider.source == TextureDataSource::Resources ? Resources::Load<Texture>(path)
                                                        : TextureHelper::LoadImageToTexture(path, doMipMaps, format));
    return provider.texture;
}

void LoadTextureAsync(
    const std::string& path, TextureDataSource source, TextureFormat format, bool doMipMaps, Answer callback) {
    TextureProvider& provider = ProviderOf(path, source);
    if (!callback) callback = [](auto) {};
    if (provider.state == TextureState::Loaded) return callback(provider.texture);
    waiting.AddCallback(path, callback);
    if (std::exchange(provider.state, TextureState::Loading) == TextureState::Loading) return;
    RoutineHandle loading;
    if (provider.source == TextureDataSource::StreamingAssets) {
        return Finish(path, TextureHelper::LoadImageToTexture(path, doMipMaps, format));
    } else if (provider.source == TextureDataSource::Resources) {
        auto load = Resources::LoadAsync(path, TypeOf<Texture>());
        loading = General::AsyncOperationExtension::StartRoutine(
            load, [path, load] { Finish(path, load->result.As<Texture>()); });
    } else {
        // Pictures may be larger than what a request keeps in memory.
        std::filesystem::path file =
            Application::CacheFolder() / ("picture" + std::to_string(std::hash<std::string>()(path)));
        WebRequest request = provider.download = WebRequest::Download(path, file);
        request.Start();
        loading = General::AsyncOperationExtension::StartRoutine(request, [path, request, file] {
            auto texture = FromAnswer(path, request, file);
            Finish(path, texture, static_cast<bool>(texture));
        });
    }
    if (provider.state == TextureState::Loading) provider.loading = loading;
}

void UnloadTexture(const std::string& path) {
    auto found = providers.find(path);
    if (found == providers.end()) return;
    TextureProvider& provider = found->second;
    General::AsyncOperationExtension::StopRoutine(std::exchange(provider.loading, {}));
    provider.download.Abort();
    waiting.RemoveAll(path);
    if (provider.source == TextureDataSource::WWW) Destroy(provider.texture);
    provider.texture = {};
    provider.state = TextureState::NotLoaded;
    // All others stay for whoever still shows them.
    if (provider.source == TextureDataSource::Resources) Resources::UnloadUnused();
}

void UnloadTexture(Ref<Texture> texture) {
    if (!texture) return;
    for (auto& [path, provider] : providers)
        if (provider.texture == texture) UnloadTexture(path);
}

const TextureProvider& GetProviderForPath(const std::string& path, TextureDataSource source) {
    return ProviderOf(path, source);
}

bool HasIncompleteDownloads() {
    return std::any_of(
        providers.begin(), providers.end(), [](const auto& provider) { return provider.second.InProgress(); });
}

std::string PlatformPath(const std::string& path) {
    return Text::Replace(Text::Replace(path, "2x", brimSystem::CurrentPlatform()), "4x", brimSystem::CurrentPlatform());
}

}

namespace Modules::Legacy::TextureHelper {

Ref<Texture> LoadImageToTexture(const std::string& path, bool doMipMaps, TextureFormat format) {
    auto texture = Make<Texture>(16, 16, format, doMipMaps);
    try {
        if (!texture->Decode(Files::Read(path))) throw FormatError("this is no picture");
    } catch (const Error& error) {
        Log::Error("File <" + path + "> load error :: " + error.Message());
        Destroy(texture);
        return {};
    }
    if (format == TextureFormat::Rgba32 || format == TextureFormat::Argb32) {
        auto pixels = texture->Pixels();
        for (Color32& pixel : pixels) {
            auto times = [&](std::uint8_t part) { return std::uint8_t((part * pixel.a + 127) / 255); };
            pixel = {times(pixel.r), times(pixel.g), times(pixel.b), pixel.a};
        }
        texture->SetPixels(pixels);
    }
    texture->SetWrap(WrapMode::Clamp);
    return texture;
}

void LoadImageToTextureAsync(
    const std::string& path, const TextureCache::Answer& callback, bool doMipMaps, TextureFormat format) {
    callback(LoadImageToTexture(path, doMipMaps, format));
}

Format TextureFormatToInternal(TextureFormat format) {
    return format == TextureFormat::Alpha8 ? Format::Format_A8
        : format == TextureFormat::Rgb565  ? Format::Format_RGB16
                                           : Format::Format_RGBA32;
}

}
