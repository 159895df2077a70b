#include "framework/foundation/Sharing.h"

#include <map>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "framework/foundation/AppProfile.h"
#include "framework/foundation/HalvexFoundation.h"
#include "phone/Java.h"

namespace Halvex {

namespace {

using Engine::Bytes;

const Phone::JavaClass shareDialog("org.halvex.foundation.dialogs.ShareDialog");

template <class Callback, class... Arguments> void Call(const Callback& callback, Arguments... arguments) {
    if (callback) callback(arguments...);
}

// A Java object whose method the phone calls, on any thread, with a result, and for the gallery with the picture's
// address there.
std::shared_ptr<Phone::JavaProxy> Listener(
    const char* interfaceName, std::function<void(int number, const std::string& address)> callback) {
    return std::make_shared<Phone::JavaProxy>(
        interfaceName, [callback](const std::string&, const Phone::JavaValues& arguments) {
            const auto* number = arguments.empty() ? nullptr : std::get_if<std::int32_t>(&arguments[0]);
            const auto* address = arguments.size() < 2 ? nullptr : std::get_if<std::string>(&arguments[1]);
            int known = number ? *number : static_cast<int>(SharingResult::Failed);
            Engine::MainThread::Run([callback, known, address = address ? *address : ""] { callback(known, address); });
            return Phone::JavaValue();
        });
}
std::shared_ptr<Phone::JavaProxy> Listener(SharingResultDelegate callback) {
    return Listener("org.halvex.foundation.callbacks.AndroidCallbackProxy1",
        [callback](int result, const std::string&) { Call(callback, static_cast<SharingResult>(result)); });
}

std::string GetDataType(const std::string& path) {
    static const std::map<std::string, std::string> types = {{"txt", "text/plain"}, {"png", "image/png"},
        {"jpg", "image/jpeg"}, {"jpeg", "image/jpeg"}, {"avi", "video/mp4"}, {"mp4", "video/mp4"}};
    std::string ending = std::filesystem::path(path).extension();
    if (!ending.empty()) ending.erase(0, 1);
    if (auto found = types.find(ending); found != types.end()) return found->second;
    Engine::Log::Information("Failed to determine MIME type associated with '" + ending + "' file extension.");
    return "*/*";
}

// What sharing a picture and sharing a video have in common; only two calls differ.
class SharingAsset : public ISharingAsset, public std::enable_shared_from_this<SharingAsset> {
public:
    void SaveToGallery(SharingResultDelegate callback) override {
        if (!galleryUri.empty()) return Call(callback, SharingResult::Ok);
        Save(Listener("org.halvex.foundation.dialogs.GalleryCallback",
            [self = shared_from_this(), callback](int result, const std::string& uri) {
                if (result == static_cast<int>(SharingResult::Ok)) self->galleryUri = uri;
                Call(callback, static_cast<SharingResult>(result));
            }));
    }

    void ShareToInstagram(bool openAppStore, SharingResultDelegate callback) override {
        bool isTaken = SendToInstagram();
        if (!isTaken && openAppStore)
            Engine::Application::OpenAddress(
                AppProfile::Instance()->GetApplicationPageUrl(AppUrlType::PlatformDefault, "com.instagram.android"));
        Call(callback, isTaken ? SharingResult::Ok : SharingResult::Failed);
    }

protected:
    explicit SharingAsset(std::string album) : album(std::move(album)) {}
    virtual void Save(std::shared_ptr<Phone::JavaProxy> listener) = 0;
    virtual bool SendToInstagram() = 0;
    std::string album;

private:
    std::string galleryUri;
};

class SharingImageAsset : public SharingAsset {
public:
    SharingImageAsset(Bytes imageData, const std::string& album)
        : SharingAsset(album), imageData(std::move(imageData)) {}
    void Share(ShareDialogOptions, SharingResultDelegate callback) override {
        shareDialog.CallStatic("shareTextAndImageData", {Caption, Text, imageData, Listener(callback)});
    }

protected:
    void Save(std::shared_ptr<Phone::JavaProxy> listener) override {
        shareDialog.CallStatic("saveImageDataToGallery", {imageData, album, std::string(), listener});
    }
    bool SendToInstagram() override { return shareDialog.CallStatic<bool>("shareImageDataToInstagram", {imageData}); }

private:
    Bytes imageData;
};

class SharingVideoAsset : public SharingAsset {
public:
    SharingVideoAsset(std::string path, const std::string& album) : SharingAsset(album), path(std::move(path)) {}
    void Share(ShareDialogOptions, SharingResultDelegate callback) override {
        shareDialog.CallStatic(
            "shareTextAndFileAtPath", {Caption, Text, path, std::string("video/*"), Listener(callback)});
    }

protected:
    void Save(std::shared_ptr<Phone::JavaProxy> listener) override {
        shareDialog.CallStatic("saveVideoFileToGallery", {path, album, listener});
    }
    bool SendToInstagram() override { return shareDialog.CallStatic<bool>("shareVideoFileToInstagram", {path}); }

private:
    std::string path;
};

class Sharing_Android : public Sharing {
protected:
    bool SupportedImpl() const override { return true; }
    void ShowDialogImpl(
        const std::string& text, const Bytes& imageData, ShareDialogOptions, SharingResultDelegate callback) override {
        shareDialog.CallStatic("shareTextAndImageData", {std::string(), text, imageData, Listener(callback)});
    }
    void ShowDialogImpl(const std::string& text, const std::string& filePath, ShareDialogOptions,
        SharingResultDelegate callback) override {
        shareDialog.CallStatic(
            "shareTextAndFileAtPath", {std::string(), text, filePath, GetDataType(filePath), Listener(callback)});
    }
    bool HasPermissionToGalleryImpl() override { return shareDialog.CallStatic<bool>("checkPermissions"); }
    void RequestPermissionToGalleryImpl(GalleryPermissionDelegate callback) override {
        shareDialog.CallStatic("requestPermissions",
            {Listener(
                "org.halvex.foundation.dialogs.GalleryPermissionsCallback", [callback](int status, const std::string&) {
                    Call(callback, static_cast<GalleryPermissionStatus>(status));
                })});
    }
    std::shared_ptr<ISharingAsset> CreateSharingImageImpl(Bytes imageData, const std::string& album) override {
        return std::make_shared<SharingImageAsset>(std::move(imageData), album);
    }
    std::shared_ptr<ISharingAsset> CreateSharingVideoImpl(const std::string& path, const std::string& album) override {
        return std::make_shared<SharingVideoAsset>(path, album);
    }
};

}

Sharing& Sharing::Instance() {
    if (!instance) {
        HalvexFoundation::AssertStarted();
        instance = std::make_shared<Sharing_Android>();
    }
    return *instance;
}

Bytes Sharing::TextureToPng(Engine::Ref<Engine::Texture> texture) {
    if (!texture) return {};
    Bytes png = texture->EncodePng();
    if (png.empty()) Engine::Log::Error("The picture '" + texture->Name() + "' can't be written as PNG.");
    return png;
}

void Sharing::ShowDialog(const std::string& text, Engine::Ref<Engine::Texture> texture, ShareDialogOptions options,
    SharingResultDelegate callback) {
    Bytes imageData = TextureToPng(texture);
    if (!text.empty() || !imageData.empty()) Instance().ShowDialogImpl(text, imageData, options, std::move(callback));
}

void Sharing::ShowDialog(
    const std::string& text, const std::string& filePath, ShareDialogOptions options, SharingResultDelegate callback) {
    if (!text.empty() || !filePath.empty()) Instance().ShowDialogImpl(text, filePath, options, std::move(callback));
}

bool Sharing::HasPermissionToGallery() {
    Engine::Log::Information("HasPermissionToGallery()");
    return Instance().HasPermissionToGalleryImpl();
}

void SharingAssetsBatch::SaveToGallery(SharingResultDelegate callback) {
    if (state->assetIndex >= 0) return Call(callback, SharingResult::Failed);
    if (state->assets.empty()) return Call(callback, SharingResult::EmptyRequest);
    state->processedAssets = 0;
    state->callback = std::move(callback);
    SaveNext(state);
}

void SharingAssetsBatch::SaveNext(const std::shared_ptr<State>& state) {
    int count = static_cast<int>(state->assets.size());
    do state->assetIndex++;
    while (state->assetIndex < count && !state->assets[state->assetIndex]);
    if (state->assetIndex >= count) return Finish(*state, SharingResult::Ok);
    state->assets[state->assetIndex]->SaveToGallery([state](SharingResult result) {
        state->processedAssets++;
        result == SharingResult::Ok ? SaveNext(state) : Finish(*state, result);
    });
}

void SharingAssetsBatch::Finish(State& state, SharingResult result) {
    if (state.processedAssets == 0) result = SharingResult::EmptyRequest;
    state.assetIndex = -1;
    state.processedAssets = 0;
    Call(std::exchange(state.callback, {}), result);
}

}
