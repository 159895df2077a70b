// The foundation's Java classes. Their callbacks come on the main thread, in a later frame.
#include <filesystem>
#include <fstream>
#include <mutex>

#include "engine/core/Errors.h"
#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "phone/Activity.h"
#include "phone/Pictures.h"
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

// Where people look for their pictures. A game with a data folder of its own, as tests have it, keeps to that.
std::filesystem::path PicturesFolder() {
    if (!Engine::Application::HasUsualDataFolder()) return Engine::Application::DataFolder() / "shared";
    std::filesystem::path home = Engine::Files::HomeFolder();
    // XDG_PICTURES_DIR="$HOME/Pictures"
    std::ifstream lines(Engine::Files::UserFolder("XDG_CONFIG_HOME", ".config") / "user-dirs.dirs");
    const string start = "XDG_PICTURES_DIR=\"";
    for (string line; std::getline(lines, line);)
        if (line.starts_with(start) && line.ends_with('"')) {
            string folder = line.substr(start.size(), line.size() - start.size() - 1);
            return Engine::Text::Replace(folder, "$HOME", home.string());
        }
    return home / "Pictures";
}

}

string Keep(const Bytes& content, const string& name, const string& ending) {
    static std::mutex lock; // until the name is taken
    std::lock_guard guard(lock);
    try {
        if (content.empty()) throw Engine::ArgumentError("There is no picture.", "content");
        auto folder = PicturesFolder() / Engine::Application::ProductName;
        Engine::Files::CreateFolder(folder);
        string title = name.empty() ? Engine::Application::ProductName : Engine::Text::Replace(name, "/", " ");
        auto place = folder / (title + ending);
        auto isKept = [&](const std::filesystem::path& file) {
            return std::filesystem::file_size(file) == content.size() && Engine::Files::Read(file) == content;
        };
        // Whoever saves a picture once more finds no second copy; without a name it may lie there under its title.
        for (int number = 2; Engine::Files::Exists(place) && !isKept(place); number++)
            place = folder / (title + " " + std::to_string(number) + ending);
        if (name.empty())
            for (const auto& file : Engine::Files::List(folder, "*" + ending, false))
                if (isKept(file)) place = file;
        Engine::Files::WriteSafely(place, content);
        Activity::ShowToast("Saved in " + (folder.parent_path().filename() / folder.filename()).string());
        return place;
    } catch (...) {
        Engine::Log::Exception(std::current_exception(), "Sharing");
        Activity::ShowToast("The picture couldn't be saved");
        return {};
    }
}

namespace {

string KeepFile(const string& path) {
    try {
        std::filesystem::path file = path;
        return Keep(Engine::Files::Read(path), file.stem(), file.extension());
    } catch (...) {
        Engine::Log::Exception(std::current_exception(), "Sharing");
        return {};
    }
}

// An alert with one of the foundation's four sets of buttons. What is pressed is answered by its number.
void ShowAlert(string title, string text, int buttons, Callback callback) {
    constexpr int OkOrYes = 1, No = 2, Cancel = 3;
    using Button = std::pair<const char*, int>;
    static const std::vector<Button> sets[] = {{{"OK", OkOrYes}}, {{"OK", OkOrYes}, {"Cancel", Cancel}},
        {{"Yes", OkOrYes}, {"No", No}}, {{"Yes", OkOrYes}, {"No", No}, {"Cancel", Cancel}}};
    Activity::Popup popup{title, text};
    std::size_t place = 0;
    for (const auto& [label, number] : sets[buttons > 0 && buttons < 4 ? buttons : 0]) {
        popup.labels[place] = label;
        popup.callbacks[place++] =
            std::make_shared<JavaProxy>("", [callback, number](const string&, const JavaValues&) {
                AnswerLater(callback, "onResult", {number});
                return JavaValue();
            });
    }
    Activity::ShowPopup(std::move(popup));
}

int ResultOf(const string& place) { return place.empty() ? Failed : Ok; }
// A text alone is shared without leaving anything behind.
bool IsTextAlone(const string& text, const auto& attachment) { return attachment.empty() && !text.empty(); }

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

    Java::Offer(share, "shareTextAndImageData", [](string caption, string text, Bytes image, Callback callback) {
        AnswerLater(callback, "onComplete", {IsTextAlone(text, image) ? Ok : ResultOf(Keep(image, caption, ".png"))});
    });
    // Its pages in the browser take what has been saved.
    Java::Offer(share, "shareImageDataToInstagram", [](Bytes image) {
        return !Keep(image, {}, ".png").empty() && Engine::Application::OpenAddress("https://www.instagram.com/");
    });
    Java::Offer(share, "shareTextAndFileAtPath", [](string, string text, string path, string, Callback callback) {
        AnswerLater(callback, "onComplete", {IsTextAlone(text, path) ? Ok : ResultOf(KeepFile(path))});
    });
    auto answerPlace = [](const Callback& callback, const string& place) {
        AnswerLater(callback, "onComplete", {ResultOf(place), place});
    };
    Java::Offer(share, "saveImageDataToGallery",
        [=](Bytes image, string, string, Callback callback) { answerPlace(callback, Keep(image, {}, ".png")); });
    Java::Offer(share, "saveVideoFileToGallery",
        [=](string path, string, Callback callback) { answerPlace(callback, KeepFile(path)); });
    Java::Offer(share, "shareVideoFileToInstagram", [](string path) { return !KeepFile(path).empty(); });
    Java::Offer(share, "checkPermissions", [] { return true; });
    Java::Offer(share, "requestPermissions", [](Callback callback) { AnswerLater(callback, "onComplete", {Ok}); });

    Java::Offer(root + "dialogs.AlertDialog", "show", &ShowAlert);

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
