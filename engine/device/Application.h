#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Math.h"

// The running program and the device it believes to be on.
namespace Engine::Application {

inline constexpr const char* Identifier = "com.facets.puzzle.pictures";
inline constexpr const char* ProductName = "Facets";
inline constexpr const char* Version = "1.0.0";

// A build for its makers: more is logged and shown, and no analytics leave it. Read at every call.
bool IsDebugBuild();
void SetDebugBuild(bool value);

// What the game keeps; $FACETS_DATA or SetDataFolder choose another place. Made when first asked for.
std::filesystem::path DataFolder();
// Whether that is the place where players have it, and none that was chosen.
bool HasUsualDataFolder();
std::filesystem::path CacheFolder();
void SetDataFolder(std::filesystem::path folder);
// The folder of the assets, also its parent on the phone's package: everything read-only lies below it.
std::filesystem::path AssetsFolder();
std::filesystem::path StreamingAssetsFolder();
void SetAssetsFolder(std::filesystem::path folder);

// A random name for this device that stays the same.
std::string DeviceIdentifier();

// The number by which advertisers know this device. False when it offers none. Else the answer comes on the main thread
// in a later frame: the number, whether the user lets it be used, and what went wrong.
using AdvertisingAnswer =
    std::function<void(const std::string& identifier, bool isTrackingEnabled, const std::string& error)>;
bool RequestAdvertisingIdentifier(AdvertisingAnswer answer);
// Tests answer in the device's place.
void SetAdvertisingIdentifierSource(std::function<bool(AdvertisingAnswer)> source);

// The screen that the game believes to have, in reported pixels, and its part without notches: on a desktop all of it.
Vector2 ScreenSize();
void SetScreenSize(Vector2 size);
inline EventOf<struct Raiser> OnScreenSizeChanged;
Rect SafeArea();

// Asks the frame loop to leave in order: to the background, pause, save, quit.
void Quit();
bool IsQuitting();
// The player wants to leave. Whoever has to warn him first says that he may not quit yet.
void AskToQuit();
inline EventOf<struct Raiser, bool& /*mayQuit*/> OnQuitAsked;

// Opens an address with the desktop's handler; false when it has none. Only web, store and mail addresses are handed
// over.
bool OpenAddress(const std::string& address);
inline EventOf<struct Raiser, const std::string&> OnAddressOpened;
// Tests and the driver note addresses instead of opening them.
void SetOpensAddresses(bool value);

int TargetFrameRate();
void SetTargetFrameRate(int value);

}
