// The outside services behind the plug-in: attribution, the region check, the application list, the play account.
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "phone/Plugin.h"
#include "phone/Region.h"

namespace Phone {

namespace {

using std::string;
using Callback = Plugin::Callback;

std::filesystem::path SavedGame() { return Engine::Application::DataFolder() / "phone-saved-game.json"; }

const Java::Registration servicesMethods([] {
    Plugin::Offer("ZkAppsFlyerManager", "ZkAppsFlyerSetUserConsent", [](bool) {});
    Plugin::Offer(
        "ZkAppsFlyerManager", "ZkAppsFlyerInit", [](string, string, bool, Callback started, Callback campaign) {
            Plugin::Answer(started, {1, string()});
            Plugin::Answer(campaign, {string()});
        });
    Plugin::Offer(
        "ZkAppsFlyerManager", "ZkAppsFlyerLogRichEvent", [](string, int, std::vector<string>, std::vector<string>) {});
    Plugin::Offer("ZkAppsFlyerManager", "ZkAppsFlyerGetUserID", [] { return Engine::Application::DeviceIdentifier(); });
    Plugin::Offer("ZkAppsFlyerManager", "ZkAppsFlyerGetCampaignName", [] { return string("organic"); });
    Plugin::Offer("ZkAppsFlyerManager", "ZkAppsFlyerSetCustomerUserId", [](string) {});

    static std::atomic<bool> hasLocation = false;
    Plugin::Offer("ZkEeaLocationManager", "ZkEEALocationManagerRequestLocation", [](string, float, Callback answer) {
        hasLocation = true;
        Plugin::Answer(answer, {Region::isInEurope.load()});
    });
    Plugin::Offer("ZkEeaLocationManager", "ZkEEALocationManagerIsLocationInEEAOrUknown",
        [] { return !hasLocation || Region::isInEurope; });
    Plugin::Offer("ZkEeaLocationManager", "ZkEEALocationManagerIsLocationReceived", [] { return hasLocation.load(); });

    Java::Offer("com.quorvane.crosspromo.CrossPromoUtils", "isApplicationInstalled", [](string) { return false; });

    const string games = "ZkSocialGPGS", player = "com.zklibset.ZkSocialGPGS.ZkLocalUserGPGS",
                 saved = "com.zklibset.ZkSocialGPGS.ZkSavedGamesGPGS";
    Plugin::Offer(games, "ZkSocialGPGSInit", [](string) {});
    Plugin::Offer(
        games, "ZkSocialGPGSUnlockAchievement", [](string, Callback answer) { Plugin::Answer(answer, {false}); });
    Plugin::Offer(games, "ZkSocialGPGSSubmitScore",
        [](std::int64_t, string, Callback answer) { Plugin::Answer(answer, {false}); });
    Plugin::Offer(
        games, "ZkSocialGPGSLoadAchievements", [](Callback answer) { Plugin::Answer(answer, {string("[]")}); });
    Plugin::Offer(games, "ZkSocialGPGSLoadScores",
        [](string, int, int, int, Callback answer) { Plugin::Answer(answer, {string("{}")}); });
    for (const char* name : {"ZkSocialGPGSShowAchievementsUI", "ZkSocialGPGSShowLeaderboardUI", "ZkSocialGPGSSignOut"})
        Plugin::Offer(games, name, [] {});
    Plugin::Offer(games, "ZkSocialGPGSGetServerAuthCode", [] { return string(); });
    Plugin::Offer(games, "ZkSocialGPGSHasPermission", [](int) { return false; });
    Plugin::Offer(
        games, "ZkSocialGPGSRequestPermission", [](int, Callback answer) { Plugin::Answer(answer, {false}); });
    Java::Offer(player, "ZkLocalUserGPGSAuthenticate", [](Callback answer) { Plugin::Answer(answer, {false}); });
    Java::Offer(player, "ZkLocalUserGPGSIsAuthenticated", [] { return false; });
    Java::Offer(player, "ZkLocalUserGPGSIsUnderage", [] { return false; });
    Java::Offer(player, "ZkLocalUserGPGSGetCurrentPlayerJSON", [] { return string(); });

    static Callback onSaved, onLoaded;
    Java::Offer(saved, "ZkSavedGamesGPGSInit", [] {});
    Java::Offer(saved, "ZkSavedGamesGPGSSetCallbacks", [](Callback savedAnswer, Callback loadedAnswer) {
        onSaved = savedAnswer;
        onLoaded = loadedAnswer;
    });
    Java::Offer(saved, "ZkSavedGamesGPGSSaveGameProgress", [](string progress) {
        bool isKept = Engine::Log::Guard([&] { Engine::Files::WriteSafely(SavedGame(), progress); }, "Saved games");
        Plugin::Answer(onSaved, {isKept});
    });
    Java::Offer(saved, "ZkSavedGamesGPGSLoadGameProgress", [] {
        Plugin::Answer(
            onLoaded, {Engine::Files::Exists(SavedGame()) ? Engine::Files::ReadText(SavedGame()) : string()});
    });
    Java::Offer(saved, "ZkSavedGamesGPGSDeleteGameProgress", [] { Engine::Files::Delete(SavedGame()); });
});

}

}
