#include "game/app/Program.h"

#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/device/Analytics.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Window.h"
#include "framework/general/storage/CustomPreferences.h"
#include "phone/Advertising.h"
#include "phone/Screen.h"
#include "services/analytics/privacy/UserConsent.h"

namespace Game::Program {

// Whoever has had his data deleted begins as after a new installation. Other files in the folder may be his own.
static void ForgetPlayer() {
    if (!Modules::General::CustomPreferences::GetBool(Modules::Privacy::PrivacyKeys::IsDeletionConfirmed)) return;
    auto folder = Engine::Application::DataFolder();
    for (const char* cache : {"cache", "xpromo-cache"}) Engine::Files::DeleteFolder(folder / cache);
    // The preferences, which tell that there is something to delete, are the last.
    for (std::string file : {"Storage.sav", "phone-notifications.json", "advertising", "device", "preferences.json"})
        for (const char* copy : {".previous", ""}) Engine::Files::Delete(folder / (file + copy));
    Engine::Preferences::Reload();
}

bool Start(const Options& options) {
    Engine::Log::Guard(&ForgetPlayer, "The player's data");
    if (!Engine::Window::Open({.ground = Engine::Template::ReadColor("@paper"),
            .isOffscreen = options.isOffscreen,
            .screenSize = options.screenSize,
            .scale = options.scale}))
        return false;
    Phone::Screen::Create();
    // Here players only see the videos that they ask for themselves.
    Phone::Advertising::SetInventory(Phone::Advertising::RewardedVideo);
    // Nothing is measured until the player has been asked.
    Engine::Analytics::SetEnabled(false);
    if (Engine::Template::LoadScene(options.scene)) return true;
    Engine::Log::Tell("The game can't start: some of its files are damaged. Please install it again.");
    return false;
}

}
