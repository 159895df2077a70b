#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Encoding.h"
#include "engine/graphics/Texture.h"

namespace Halvex {

// These numbers are the phone's own and come back in its answers.
enum class SharingResult {
    None,
    Ok,
    Cancelled,
    Failed,
    NotSupported = 100,
    EmptyRequest,
    Unauthorized,
    PermissionDenied
};
enum class ShareDialogOptions { None, Default = None, ExcludeLocalServices, ExcludeNetworkServices };
enum class GalleryPermissionStatus { Unauthorized, Granted, Denied };

// Answers come on the main thread. Every callback may be empty.
using SharingResultDelegate = std::function<void(SharingResult)>;
using GalleryPermissionDelegate = std::function<void(GalleryPermissionStatus)>;

// A picture or a video that the player may send somewhere.
class ISharingAsset : public Engine::Interface {
public:
    std::string Caption, Text;

    virtual void Share(ShareDialogOptions options, SharingResultDelegate callback) = 0;
    void Share(SharingResultDelegate callback) { Share(ShareDialogOptions::None, std::move(callback)); }
    // Saves the asset to the phone's gallery, unless it lies there already.
    virtual void SaveToGallery(SharingResultDelegate callback) = 0;
    // Answers before the call returns. With `openAppStore` a device without Instagram shows its store page.
    virtual void ShareToInstagram(bool openAppStore, SharingResultDelegate callback) = 0;
    void ShareToInstagram(SharingResultDelegate callback) { ShareToInstagram(false, std::move(callback)); }
};

// Hands pictures and videos to the phone: to other programs and into its gallery. Throws InvalidOperationError before
// the foundation has started.
class Sharing {
public:
    virtual ~Sharing() = default;
    // The phone's own way, unless there is another one in its place; without one it is the phone's again.
    static Sharing& Instance();
    static void SetInstance(std::shared_ptr<Sharing> value) { instance = std::move(value); }

    static bool Supported() { return Instance().SupportedImpl(); }
    // A picture made from a texture; empty without one, and for one that can't be encoded.
    static Engine::Bytes TextureToPng(Engine::Ref<Engine::Texture> texture);
    // Nothing happens, and nobody is called back, when there is nothing to share.
    static void ShowDialog(const std::string& text, Engine::Ref<Engine::Texture> texture, ShareDialogOptions options,
        SharingResultDelegate callback);
    static void ShowDialog(const std::string& text, const std::string& filePath, ShareDialogOptions options,
        SharingResultDelegate callback);
    static bool HasPermissionToGallery();
    static void RequestPermissionToGallery(GalleryPermissionDelegate callback) {
        Instance().RequestPermissionToGalleryImpl(std::move(callback));
    }
    // The album is the folder of the gallery in which they are kept.
    static std::shared_ptr<ISharingAsset> CreateSharingImage(
        Engine::Ref<Engine::Texture> texture, const std::string& album) {
        return Instance().CreateSharingImageImpl(TextureToPng(texture), album);
    }
    static std::shared_ptr<ISharingAsset> CreateSharingVideo(const std::string& path, const std::string& album) {
        return Instance().CreateSharingVideoImpl(path, album);
    }

protected:
    virtual bool SupportedImpl() const = 0;
    virtual void ShowDialogImpl(const std::string& text, const Engine::Bytes& imageData, ShareDialogOptions options,
        SharingResultDelegate callback) = 0;
    virtual void ShowDialogImpl(const std::string& text, const std::string& filePath, ShareDialogOptions options,
        SharingResultDelegate callback) = 0;
    virtual bool HasPermissionToGalleryImpl() = 0;
    virtual void RequestPermissionToGalleryImpl(GalleryPermissionDelegate callback) = 0;
    virtual std::shared_ptr<ISharingAsset> CreateSharingImageImpl(
        Engine::Bytes imageData, const std::string& album) = 0;
    virtual std::shared_ptr<ISharingAsset> CreateSharingVideoImpl(
        const std::string& path, const std::string& album) = 0;

private:
    static inline std::shared_ptr<Sharing> instance;
};

// Stands in on platforms that can't share: every call answers that it has failed.
class Sharing_Dummy : public Sharing {
public:
    class SharingAsset : public ISharingAsset {
    public:
        void Share(ShareDialogOptions, SharingResultDelegate callback) override { Refuse(callback); }
        void SaveToGallery(SharingResultDelegate callback) override { Refuse(callback); }
        void ShareToInstagram(bool, SharingResultDelegate callback) override { Refuse(callback); }
    };

protected:
    static void Refuse(const SharingResultDelegate& callback) {
        if (callback) callback(SharingResult::NotSupported);
    }
    bool SupportedImpl() const override { return false; }
    void ShowDialogImpl(
        const std::string&, const Engine::Bytes&, ShareDialogOptions, SharingResultDelegate callback) override {
        Refuse(callback);
    }
    void ShowDialogImpl(
        const std::string&, const std::string&, ShareDialogOptions, SharingResultDelegate callback) override {
        Refuse(callback);
    }
    bool HasPermissionToGalleryImpl() override { return true; }
    void RequestPermissionToGalleryImpl(GalleryPermissionDelegate callback) override {
        if (callback) callback(GalleryPermissionStatus::Granted);
    }
    std::shared_ptr<ISharingAsset> CreateSharingImageImpl(Engine::Bytes, const std::string&) override {
        return std::make_shared<SharingAsset>();
    }
    std::shared_ptr<ISharingAsset> CreateSharingVideoImpl(const std::string&, const std::string&) override {
        return std::make_shared<SharingAsset>();
    }
};

// Saves several assets to the gallery, one after the other, until one fails. Empty entries are passed over.
class SharingAssetsBatch {
public:
    explicit SharingAssetsBatch(std::vector<std::shared_ptr<ISharingAsset>> assets) : state(std::make_shared<State>()) {
        state->assets = std::move(assets);
    }
    // While a batch runs, a second call fails.
    void SaveToGallery(SharingResultDelegate callback);

private:
    // The phone's answers may outlive the batch.
    struct State {
        std::vector<std::shared_ptr<ISharingAsset>> assets;
        int assetIndex = -1, processedAssets = 0;
        SharingResultDelegate callback;
    };
    static void SaveNext(const std::shared_ptr<State>& state);
    static void Finish(State& state, SharingResult result);
    std::shared_ptr<State> state;
};

}
