#include "platform/device/games/GpgsManager.h"

#include "framework/container/PlatformInfo.h"
#include "platform/device/games/SavedGamesGpgs.h"

namespace Modules::General::GpgsManager {

namespace {

struct Parts {
    std::shared_ptr<Gpgs::LocalUserGpgs> localUser = std::make_shared<Gpgs::LocalUserGpgs>();
    std::shared_ptr<Gpgs::SocialGpgs> social = std::make_shared<Gpgs::SocialGpgs>(localUser, ZkGPGSSettings::DoesInstanceExist() ? ZkGPGSSettings::Instance()->WebClientId() : "");
    std::shared_ptr<Gpgs::SavedGamesGpgs> savedGames = std::make_shared<Gpgs::SavedGamesGpgs>(social);
};

Parts& Instance() {
    static auto& parts = *new Parts;
    return parts;
}

}

bool IsGpgsAvailable() { return Halvex::PlatformInfo::Target == Halvex::AndroidTarget::GooglePlay && ZkGPGSSettings::DoesInstanceExist() && ZkGPGSSettings::Instance()->IsGpgsEnabled(); }
std::shared_ptr<ISocialGpgs> SocialGpgs() { return Instance().social; }
std::shared_ptr<ILocalUserGpgs> LocalUserGpgs() { return Instance().localUser; }
std::shared_ptr<ISavedGamesGpgs> SavedGamesGpgs() { return Instance().savedGames; }

}
