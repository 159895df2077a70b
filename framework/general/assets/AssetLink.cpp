#include "framework/general/assets/AssetLink.h"

#include <thread>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/assets/GUIDMapper.h"
#include "framework/general/assets/PathUtils.h"

namespace Modules::General {

DESCRIBED(AssetLink)

static constexpr std::string_view ResourceFolder = "Resources/", StreamingAssetsFolder = "StreamingAssets/";

static std::optional<std::string> After(const std::string& path, std::string_view folder) {
    std::size_t start = path.find(folder);
    if (start == std::string::npos) return {};
    return path.substr(start + folder.size());
}

static void CallWhen(std::function<bool()> isDone, Asset::Callback callback) {
    Engine::MainThread::Post([isDone, callback] { isDone() ? callback() : CallWhen(isDone, callback); });
}

const std::string& AssetLink::FullPath() const {
    if (!fullPath.empty() || assetGUID.empty()) return fullPath;
    return own.fullPath ? *own.fullPath : own.fullPath.emplace(GUIDMapper::GUIDToAssetPath(assetGUID));
}

std::string AssetLink::Name() const {
    std::string name = PathUtils::RemovePathExtension(FullPath());
    return name.substr(name.rfind('/') + 1);
}

const std::string& AssetLink::ResourcePath() const {
    return own.resourcePath ? *own.resourcePath : own.resourcePath.emplace(FindResourcePath());
}
const std::string& AssetLink::StreamingAssetPath() const {
    return own.streamingAssetPath ? *own.streamingAssetPath : own.streamingAssetPath.emplace(FindStreamingAssetPath());
}

std::string AssetLink::FindResourcePath() const {
    return PathUtils::RemovePathExtension(After(FullPath(), ResourceFolder).value_or(""));
}

std::string AssetLink::FindStreamingAssetPath() const {
    auto path = After(FullPath(), StreamingAssetsFolder);
    return path ? PathUtils::AppendPathComponent(PathUtils::GetDataRoot(), *path) : std::string();
}

std::string AssetResource::FindResourcePath() const {
    auto path = After(FullPath(), ResourceFolder);
    return path ? PathUtils::RemovePathExtension(*path) : FullPath();
}

std::string AssetStreaming::FindStreamingAssetPath() const {
    std::string path = After(FullPath(), StreamingAssetsFolder).value_or(FullPath());
    return path.empty() ? path : PathUtils::AppendPathComponent(PathUtils::GetDataRoot(), path);
}

void AssetLink::StartRead() {
    if (own.loaded->www) return;
    own.loaded->www =
        Engine::WebRequest::Get(PathUtils::AppendWwwJarPrefix(PathUtils::AppendWwwFilePrefix(StreamingAssetPath())));
    own.loaded->www.Start();
}

void AssetLink::Loaded::EndRead() {
    if (!www || !www.IsNetworkError()) return;
    Engine::Log::Error("AssetLink Error WWW :: " + www.Error());
    www = {};
}

Engine::Ref<Engine::Object> AssetLink::Loaded::Duplicate() const {
    if (auto object = asset.As<Engine::SceneObject>()) return Engine::Instantiate(*object);
    if (auto original = asset.As<Engine::Asset>()) return Engine::Duplicate(*original);
    return {};
}

void AssetLink::Load() {
    if (IsLoaded()) return;
    if (IsResource()) {
        own.loaded->asset = Engine::Resources::Load(ResourcePath(), Engine::TypeOf<Engine::Asset>());
    } else if (IsStreamingAsset()) {
        StartRead();
        while (!own.loaded->www.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        own.loaded->EndRead();
    }
}

void AssetLink::LoadAsync(Callback onLoaded) {
    if (!onLoaded) onLoaded = [] {};
    if (!IsLoaded() && IsResource()) {
        auto operation = Engine::Resources::LoadAsync(ResourcePath(), Engine::TypeOf<Engine::Asset>());
        CallWhen([operation] { return operation->isDone; },
            [loaded = own.loaded, operation, onLoaded] {
                loaded->asset = operation->result;
                onLoaded();
            });
    } else if (!IsLoaded() && IsStreamingAsset()) {
        StartRead();
        CallWhen([request = own.loaded->www] { return request.IsDone(); },
            [loaded = own.loaded, onLoaded] {
                loaded->EndRead();
                onLoaded();
            });
    } else {
        Engine::MainThread::Post(onLoaded);
    }
}

void AssetLink::Unload() {
    if (own.loaded->asset) Engine::Resources::Unload(own.loaded->asset);
    *own.loaded = {};
}

template <class Answer> void AssetLink::WhenLoaded(Answer answer) { IsLoaded() ? answer() : LoadAsync(answer); }
void AssetLink::GetAssetAsync(std::function<void(Engine::Ref<Engine::Object>)> callback) {
    WhenLoaded([=, loaded = own.loaded] { callback(loaded->asset); });
}
void AssetLink::GetInstanceAsync(std::function<void(Engine::Ref<Engine::Object>)> callback) {
    WhenLoaded([=, loaded = own.loaded] { callback(loaded->Duplicate()); });
}
void AssetLink::GetWWWAsync(std::function<void(Engine::WebRequest)> callback) {
    WhenLoaded([=, loaded = own.loaded] { callback(loaded->www); });
}

AssetQueue::AssetQueue(int capacity) {
    if (capacity < 0) throw Engine::ArgumentOutOfRangeError("capacity");
}

std::shared_ptr<Asset> AssetQueue::Dequeue() {
    if (!IsReady()) return {};
    auto first = std::move(queue.front());
    queue.pop_front();
    return first;
}

}
