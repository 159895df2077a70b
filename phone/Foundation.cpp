// The foundation's Java classes. Their callbacks come on the main thread, in a later frame.
#include "engine/core/DateTime.h"
#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "phone/Plugin.h"

namespace Phone {

namespace {

using Engine::Bytes;
using std::string;
using Callback = Plugin::Callback;

constexpr int Ok = 1, Failed = 3;
int logLevel = 1;

void AnswerLater(const Callback& callback, const string& method, JavaValues arguments) {
    if (callback) Engine::MainThread::Post([=] { callback->Call(method, arguments); });
}

// What the player shares or keeps lands in a folder where it can be found. Answers where; empty on failure.
string Keep(const Bytes& content, const string& folder, const string& ending) {
    try {
        auto place = Engine::Application::DataFolder() / folder;
        Engine::Files::CreateFolder(place);
        string name = "picture-" + std::to_string(Engine::DateTime::UtcNow().ToUnixMilliseconds()) + ending;
        Engine::Files::WriteSafely(place / name, content);
        Engine::Log::Information("Kept as " + (place / name).string());
        return place / name;
    } catch (...) {
        Engine::Log::Exception(std::current_exception(), "Sharing");
        return {};
    }
}

string KeepFile(const string& path, const string& folder) {
    try {
        return Keep(Engine::Files::Read(path), folder, std::filesystem::path(path).extension());
    } catch (...) {
        Engine::Log::Exception(std::current_exception(), "Sharing");
        return {};
    }
}

int ResultOf(const string& place) { return place.empty() ? Failed : Ok; }

const Java::Registration foundationMethods([] {
    const string root = "org.halvex.foundation.", foundation = root + "Foundation",
                 share = root + "dialogs.ShareDialog";
    Java::Offer(foundation, "setSharedFileProviderAuthorities", [](string) {});
    Java::Offer(foundation, "start", [] {});
    Java::Offer(foundation, "openApplicationSettings", [] {});
    for (const char* name : {"getInternalStoragePath", "getExternalStoragePath"})
        Java::Offer(foundation, name, [] { return Engine::Application::DataFolder().string(); });
    Java::Offer(foundation, "requestPermissions", [](std::vector<string> permissions, Callback callback) {
        Engine::JsonNode::Members granted;
        for (const string& permission : permissions) granted.emplace_back(permission, 1);
        AnswerLater(callback, "onComplete", {Engine::JsonNode(granted).Write()});
    });
    Java::Offer(root + "Log", "getLevel", [] { return logLevel; });
    Java::Offer(root + "Log", "setLevel", [](int level) { logLevel = level; });

    Java::Offer(share, "shareTextAndImageData", [](string, string text, Bytes image, Callback callback) {
        // A text alone is shared without leaving anything behind.
        AnswerLater(
            callback, "onComplete", {image.empty() && !text.empty() ? Ok : ResultOf(Keep(image, "shared", ".png"))});
    });
    Java::Offer(share, "shareImageDataToInstagram", [](Bytes image) { return !Keep(image, "shared", ".png").empty(); });
    Java::Offer(share, "shareTextAndFileAtPath", [](string, string, string path, string, Callback callback) {
        AnswerLater(callback, "onComplete", {ResultOf(KeepFile(path, "shared"))});
    });
    auto answerPlace = [](const Callback& callback, const string& place) {
        AnswerLater(callback, "onComplete", {ResultOf(place), place});
    };
    Java::Offer(share, "saveImageDataToGallery",
        [=](Bytes image, string, string, Callback callback) { answerPlace(callback, Keep(image, "gallery", ".png")); });
    Java::Offer(share, "saveVideoFileToGallery",
        [=](string path, string, Callback callback) { answerPlace(callback, KeepFile(path, "gallery")); });
    Java::Offer(share, "shareVideoFileToInstagram", [](string path) { return !KeepFile(path, "shared").empty(); });
    Java::Offer(share, "checkPermissions", [] { return true; });
    Java::Offer(share, "requestPermissions", [](Callback callback) { AnswerLater(callback, "onComplete", {Ok}); });

    Java::Offer(root + "dialogs.AlertDialog", "show",
        [](string, string, int, Callback callback) { AnswerLater(callback, "onResult", {1}); });

    const string recorder = root + "video.VideoRecorderHelper";
    Java::Offer(recorder, "startRecording", [](string, int, int, int, int, int) { return false; });
    Java::Offer(recorder, "addFrameWithRawImageData", [](Bytes, int, int, int, int) { return false; });
    Java::Offer(recorder, "stopRecording", [] { return false; });
    Java::Offer(recorder, "getLastOutputPath", [] { return string(); });

    Java::Offer(root + "apphost.AppHost", "run", [] {});
    Java::Offer(root + "storage.StorageService", "getInternalStoragePath",
        [] { return Engine::Application::DataFolder().string(); });
    Java::Offer(root + "storage.StorageService", "getCacheStoragePath",
        [] { return Engine::Application::CacheFolder().string(); });
});

}

}
