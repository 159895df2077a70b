#pragma once

#include "framework/general/abstraction/GooglePlayGameServices.h"
#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::General {

using namespace Abstraction::GooglePlayGameServices;

// How the game is known to the games network of the phone's store.
class ZkGPGSSettings : public ScriptableSingleton<ZkGPGSSettings>, public IGpgsSettings {
public:
    bool IsGpgsEnabled() const override; // never in builds for other stores
    std::string AppId() const override { return appId; }
    // Without this id the game asks for no code with which its server could sign in.
    std::string WebClientId() const override { return webClientId; }

private:
    bool isGpgsEnabled = false;
    std::string appId, webClientId;
    DESCRIBE(ZkGPGSSettings, ScriptableSingleton<ZkGPGSSettings>, isGpgsEnabled, appId, webClientId)
};

// The way to the network's three parts. Callers ask first whether the network is available.
namespace GpgsManager {

bool IsGpgsAvailable();
std::shared_ptr<ISocialGpgs> SocialGpgs();
std::shared_ptr<ILocalUserGpgs> LocalUserGpgs();
std::shared_ptr<ISavedGamesGpgs> SavedGamesGpgs();

}

}
