/*
 * Holds the state of the running program: its folders, screen size, flags and lasting random
 * numbers. The folders are worked out when first asked for, from the environment or a usual place,
 * and a setter replaces them. Listeners hear of a new screen size, a wish to quit and an opened
 * address through events, and can hold back the quitting. Flags and frame rate are atomic, while a
 * mutex guards the folders and the numbers.
 */
#include "engine/device/Application.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "engine/core/Errors.h"
#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/KeptFile.h"

extern char** environ;

namespace Engine::Application {

struct Raiser : EventRaiser<Raiser> {};

namespace {

std::atomic<bool> isDebugBuild = false, isQuitting = false, opensAddresses = true;
std::atomic<int> targetFrameRate = 60;
// Recursive, since KeptNumber calls DataFolder and that calls SetDataFolder, each taking it again.
std::recursive_mutex lock;
std::filesystem::path dataFolder, assetsFolder;
Vector2 screenSize{1080, 1920};

std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Beside the program when installed, in the project when built there.
std::filesystem::path FindAssets() {
    if (auto chosen = Setting("FACETS_ASSETS"); !chosen.empty()) return chosen;
    std::error_code error;
    auto place = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
    // Climbs from the program's folder: for /opt/x/bin/facets it tries /opt/x/bin, /opt/x and
    // /opt, then stops at the root. When the link can't be read, the path is empty and nothing is
    // tried.
    for (; place.has_relative_path(); place = place.parent_path())
        if (Files::FolderExists(place / "assets" / "Resources")) return place / "assets";
    return "assets";
}

}

bool IsDebugBuild() { return isDebugBuild; }
void SetDebugBuild(bool value) { isDebugBuild = value; }

static std::filesystem::path UsualDataFolder() { return Files::UserFolder("XDG_DATA_HOME", ".local/share") / "facets"; }

std::filesystem::path DataFolder() {
    std::lock_guard guard(lock);
    if (dataFolder.empty()) {
        std::filesystem::path chosen = Setting("FACETS_DATA");
        SetDataFolder(chosen.empty() ? UsualDataFolder() : chosen);
    }
    return dataFolder;
}
bool HasUsualDataFolder() { return DataFolder() == UsualDataFolder(); }

void SetDataFolder(std::filesystem::path folder) {
    std::lock_guard guard(lock);
    dataFolder = std::move(folder);
    Log::Guard([] { Files::CreateFolder(dataFolder); }, "Nothing can be saved");
}

std::filesystem::path CacheFolder() {
    auto folder = DataFolder() / "cache";
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    return folder;
}

std::filesystem::path AssetsFolder() {
    std::lock_guard guard(lock);
    if (assetsFolder.empty()) assetsFolder = FindAssets();
    return assetsFolder;
}
std::filesystem::path StreamingAssetsFolder() { return AssetsFolder() / "StreamingAssets"; }
void SetAssetsFolder(std::filesystem::path folder) {
    std::lock_guard guard(lock);
    assetsFolder = std::move(folder);
}

// A random number that stays the same, kept in a file of this name.
static Guid KeptNumber(const char* name) {
    std::lock_guard guard(lock);
    // Keyed by the full path, so another data folder gets numbers of its own.
    static std::map<std::filesystem::path, Guid> known;
    auto file = DataFolder() / name;
    Guid& number = known[file];
    if (!number.IsEmpty()) return number;
    KeptFile kept(file);
    kept.Read([&](const Bytes& content) {
        auto stored = Guid::FromText({reinterpret_cast<const char*>(content.data()), content.size()});
        if (!stored) throw FormatError("This is no device's number.");
        number = *stored;
    });
    // Still empty means that nothing was stored, so a new number is made and written at once for
    // the next start.
    if (number.IsEmpty()) {
        std::string text = (number = Guid::New()).ToPlainText();
        kept.Write({text.begin(), text.end()});
        kept.Finish();
    }
    return number;
}

std::string DeviceIdentifier() { return KeptNumber("device").ToPlainText(); }

static std::function<bool(AdvertisingAnswer)> advertisingSource = [](AdvertisingAnswer answer) {
    // Posted instead of called, so the request itself doesn't run the answer; the number's file is
    // read only then too.
    MainThread::Post([answer] { answer(KeptNumber("advertising").ToText(), true, ""); });
    return true;
};
bool RequestAdvertisingIdentifier(AdvertisingAnswer answer) { return advertisingSource(std::move(answer)); }
void SetAdvertisingIdentifierSource(std::function<bool(AdvertisingAnswer)> source) {
    advertisingSource = std::move(source);
}

Vector2 ScreenSize() { return screenSize; }
void SetScreenSize(Vector2 size) {
    if (size == screenSize) return;
    // Stored before the event, so listeners that ask for ScreenSize get the new one.
    screenSize = size;
    Raiser::Raise(OnScreenSizeChanged);
}
Rect SafeArea() { return {0, 0, screenSize.x, screenSize.y}; }

void Quit() { isQuitting = true; }
bool IsQuitting() { return isQuitting; }
void AskToQuit() {
    bool mayQuit = true;
    // The listeners get the same flag by reference; with none, it stays true and the program
    // quits.
    Raiser::Raise(OnQuitAsked, mayQuit);
    if (mayQuit) Quit();
}

void SetOpensAddresses(bool value) { opensAddresses = value; }

// Whether some program on this desktop has said that it opens such addresses.
static bool HasHandler(const std::string& scheme) {
    // The scheme becomes part of a shell command, so it must be a plain word; OpenAddress passes
    // only market or mailto here.
    FILE* answer = popen(("xdg-mime query default x-scheme-handler/" + scheme + " 2>/dev/null").c_str(), "r");
    bool isNamed = answer && std::fgetc(answer) != EOF;
    if (answer) pclose(answer);
    return isNamed;
}

bool OpenAddress(const std::string& address) {
    std::string scheme = address.substr(0, address.find(':'));
    bool isWeb = scheme == "https" || scheme == "http";
    if (!isWeb && scheme != "market" && scheme != "mailto") {
        Log::Warning("An address of an unknown kind isn't opened.");
        return false;
    }
    // Web addresses go on without this test, and when addresses are only noted the desktop isn't
    // asked.
    if (opensAddresses && !isWeb && !HasHandler(scheme)) return false;
    Raiser::Raise(OnAddressOpened, address);
    if (!opensAddresses) return true;
    // Started without a shell, so that nothing in the address is read as a command.
    const char* arguments[] = {"xdg-open", address.c_str(), nullptr};
    pid_t process;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ) != 0) {
        Log::Warning("This desktop has no way to open addresses.");
        return false;
    }
    // Waits for the child elsewhere, so it leaves no zombie and the caller isn't held up. True
    // means that the program was started, not that a page has opened.
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

int TargetFrameRate() { return targetFrameRate; }
void SetTargetFrameRate(int value) { targetFrameRate = value; }

}
