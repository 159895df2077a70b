#include "legacy/textures/TextureCache.h"

#include <map>

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "framework/general/assets/TextureManager.h"
#include "framework/general/helpers/AsyncOperationExtension.h"
#include "framework/general/helpers/CallbackCache.h"
#include "legacy/textures/brimSystem.h"

namespace Modules::Legacy::TextureCache {

namespace {

enum class State { NotLoaded, Loading, Loaded };

struct Entry {
    TextureDataSource source;
    State state = State::NotLoaded;
    Ref<Texture> texture;
    RoutineHandle loading;
};

std::map<std::string, Entry> entries;
General::CallbackCache<Ref<Texture>> waiting;

Entry& EntryOf(const std::string& path, TextureDataSource source) {
    return entries.try_emplace(path, Entry{source}).first->second;
}

void StopLoading(const std::string& path, Entry& entry) {
    if (entry.state != State::Loading) return;
    General::AsyncOperationExtension::StopRoutine(std::exchange(entry.loading, {}));
    waiting.RemoveAll(path);
    entry.state = State::NotLoaded;
}

void Finish(const std::string& path, Ref<Texture> texture, bool isLoaded = true) {
    Entry& entry = entries.at(path);
    entry.loading = {};
    entry.texture = texture;
    entry.state = isLoaded ? State::Loaded : State::NotLoaded;
    waiting.Call(path, texture);
}

Ref<Texture> FromAnswer(const std::string& path, const WebRequest& request) {
    auto texture = Make<Texture>(1, 1);
    std::string error = request.IsNetworkError() ? request.Error()
        : request.Status() >= 400                ? "status " + std::to_string(request.Status())
                                                 : std::string();
    if (error.empty() && texture->Decode(request.Body())) return texture;
    Log::Error("Can't download texture by url : " + path + "\n" + (error.empty() ? "this is no picture" : error));
    Destroy(texture);
    return {};
}

}

Ref<Texture> LoadTexture(const std::string& path, TextureDataSource source, TextureFormat format, bool doMipMaps) {
    Entry& entry = EntryOf(path, source);
    if (entry.source == TextureDataSource::WWW) {
        if (entry.state != State::Loaded) Log::Error("TextureProviderWWW.Load : cant load instatly from WWW");
        return entry.texture;
    }
    if (entry.state == State::Loaded && entry.texture) return entry.texture;
    // Whoever waits for the same texture gets this one.
    General::AsyncOperationExtension::StopRoutine(entry.loading);
    Finish(path,
        entry.source == TextureDataSource::Resources ? Resources::Load<Texture>(path)
                                                     : TextureHelper::LoadImageToTexture(path, doMipMaps, format));
    return entry.texture;
}

void LoadTextureAsync(
    const std::string& path, TextureDataSource source, TextureFormat format, bool doMipMaps, Answer callback) {
    Entry& entry = EntryOf(path, source);
    if (entry.state == State::Loaded) return callback(entry.texture);
    waiting.AddCallback(path, callback);
    if (std::exchange(entry.state, State::Loading) == State::Loading) return;
    RoutineHandle loading;
    if (entry.source == TextureDataSource::StreamingAssets) {
        return Finish(path, TextureHelper::LoadImageToTexture(path, doMipMaps, format));
    } else if (entry.source == TextureDataSource::Resources) {
        auto load = Resources::LoadAsync(path, TypeOf<Texture>());
        loading = General::AsyncOperationExtension::StartRoutine(
            load, [path, load] { Finish(path, load->result.As<Texture>()); });
    } else {
        WebRequest request = WebRequest::Get(path);
        request.Start();
        loading = General::AsyncOperationExtension::StartRoutine(request, [path, request] {
            auto texture = FromAnswer(path, request);
            Finish(path, texture, static_cast<bool>(texture));
        });
    }
    if (entry.state == State::Loading) entry.loading = loading;
}

void UnloadTexture(const std::string& path) {
    auto found = entries.find(path);
    if (found == entries.end()) return;
    Entry& entry = found->second;
    StopLoading(path, entry);
    if (entry.source == TextureDataSource::Resources)
        Resources::Unload(entry.texture);
    else
        Destroy(entry.texture);
    entry.texture = {};
    entry.state = State::NotLoaded;
}

void UnloadTexture(Ref<Texture> texture) {
    if (!texture) return;
    for (auto& [path, entry] : entries)
        if (entry.texture == texture) UnloadTexture(path);
}

bool HasIncompleteDownloads() {
    return std::any_of(
        entries.begin(), entries.end(), [](const auto& entry) { return entry.second.state == State::Loading; });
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
