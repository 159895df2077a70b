#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/core/Type.h"
#include "engine/device/WebRequest.h"

namespace Modules::General {

// Something that can be brought into memory when it is needed.
class Asset {
public:
    using Callback = std::function<void()>;
    virtual ~Asset() = default;

    virtual void Dispose() { Unload(); }
    virtual bool IsLoaded() const = 0;
    virtual void Load() = 0;
    // Calls back in a later frame, whether the asset could be loaded or not.
    virtual void LoadAsync(Callback onLoaded) = 0;
    // Takes the asset out of memory, also for everybody else who holds it.
    virtual void Unload() = 0;
    virtual Asset& Copy() { return *this; }
};

// Names an asset by GUID or by its path in the project, so that settings don't drag everything they mention into
// memory. What lies below "Resources/" is loaded as an object, what lies below "StreamingAssets/" is read as a file.
class AssetLink : public Asset {
public:
    AssetLink() = default;
    explicit AssetLink(std::string path) : fullPath(std::move(path)) {}

    const std::string& FullPath() const;
    bool IsAssetExists() const { return !FullPath().empty(); }
    std::string Name() const; // of the file, without its ending
    const std::string& ResourcePath() const;
    bool IsResource() const { return !ResourcePath().empty(); }
    const std::string& StreamingAssetPath() const;
    bool IsStreamingAsset() const { return !StreamingAssetPath().empty(); }

    bool IsLoaded() const override { return own.loaded->asset || (own.loaded->www && own.loaded->www.IsDone()); }
    void Load() override;
    void LoadAsync(Callback onLoaded) override;
    void Unload() override;
    void OnAfterRead() { own = {}; } // it may name something else now

    // The asset, loaded first when needed; empty for one that can't be loaded.
    Engine::Ref<Engine::Object> GetAsset() {
        Load();
        return own.loaded->asset;
    }
    Engine::Ref<Engine::Object> GetInstance() {
        Load();
        return own.loaded->Duplicate();
    }
    Engine::WebRequest GetWWW() {
        Load();
        return own.loaded->www;
    }
    void GetAssetAsync(std::function<void(Engine::Ref<Engine::Object>)> callback);
    void GetInstanceAsync(std::function<void(Engine::Ref<Engine::Object>)> callback);
    void GetWWWAsync(std::function<void(Engine::WebRequest)> callback);

protected:
    virtual std::string FindResourcePath() const;
    virtual std::string FindStreamingAssetPath() const;

private:
    // A load that still runs outlives the link.
    struct Loaded {
        Engine::Ref<Engine::Object> asset;
        Engine::WebRequest www;
        Engine::Ref<Engine::Object> Duplicate() const;
        void EndRead();
    };
    // What a link has found and loaded. Its copies begin without, since they may be told to name something else.
    struct Own {
        std::optional<std::string> fullPath, resourcePath, streamingAssetPath;
        std::shared_ptr<Loaded> loaded = std::make_shared<Loaded>();
        Own() = default;
        Own(Own&&) = default;
        Own(const Own&) : Own() {}
        Own& operator=(Own&&) = default;
        Own& operator=(const Own&) { return *this = Own(); }
    };
    void StartRead();
    template <class Answer> void WhenLoaded(Answer answer);

    std::string assetGUID, fullPath;
    mutable Own own;

    DESCRIBE(AssetLink, (), assetGUID, fullPath)
};

// A path in the resources, with "Resources/" somewhere in it or without.
class AssetResource : public AssetLink {
public:
    using AssetLink::AssetLink;

protected:
    std::string FindResourcePath() const override;
    std::string FindStreamingAssetPath() const override { return {}; }
};

// A path among the streaming assets, with "StreamingAssets/" somewhere in it or without.
class AssetStreaming : public AssetLink {
public:
    using AssetLink::AssetLink;

protected:
    std::string FindResourcePath() const override { return {}; }
    std::string FindStreamingAssetPath() const override;
};

// Hands assets out in order, each once it is loaded.
class AssetQueue {
public:
    explicit AssetQueue(int capacity = 0);
    int Count() const { return static_cast<int>(queue.size()); }
    bool IsEmpty() const { return queue.empty(); }
    bool IsReady() const { return !queue.empty() && queue.front()->IsLoaded(); }
    void Clear() { queue.clear(); }
    void Enqueue(std::shared_ptr<Asset> asset) { queue.push_back(std::move(asset)); }
    // The next asset; empty, and nothing changes, while it isn't loaded.
    std::shared_ptr<Asset> Dequeue();

private:
    std::deque<std::shared_ptr<Asset>> queue;
};

}
