#include "platform/device/games/GpgsManager.h"

#include "framework/container/PlatformInfo.h"
#include "platform/device/games/GpgsDummies.h"
#include "platform/device/games/SavedGamesGpgs.h"

namespace Modules::General::GpgsManager {

namespace {

constexpr bool IsGooglePlay = Halvex::PlatformInfo::Target == Halvex::AndroidTarget::GooglePlay;

struct Parts {
    std::shared_ptr<ILocalUserGpgs> localUser;
    std::shared_ptr<ISocialGpgs> social;
    std::shared_ptr<ISavedGamesGpgs> savedGames;
};

Parts Make() {
    if (!IsGooglePlay)
        return {std::make_shared<Gpgs::LocalUserGpgsDummy>(), std::make_shared<Gpgs::SocialGpgsDummy>(),
            std::make_shared<Gpgs::SavedGamesGpgsDummy>()};
    auto localUser = std::make_shared<Gpgs::LocalUserGpgs>();
    auto social = std::make_shared<Gpgs::SocialGpgs>(
        localUser, ZkGPGSSettings::DoesInstanceExist() ? ZkGPGSSettings::Instance()->WebClientId() : "");
    return {localUser, social, std::make_shared<Gpgs::SavedGamesGpgs>(social)};
}

Parts& Instance() {
    static auto& parts = *new Parts(Make());
    return parts;
}

}

bool IsGpgsAvailable() { return ZkGPGSSettings::DoesInstanceExist() && ZkGPGSSettings::Instance()->IsGpgsEnabled(); }
std::shared_ptr<ISocialGpgs> SocialGpgs() { return Instance().social; }
std::shared_ptr<ILocalUserGpgs> LocalUserGpgs() { return Instance().localUser; }
std::shared_ptr<ISavedGamesGpgs> SavedGamesGpgs() { return Instance().savedGames; }

}

namespace Modules::General {

DESCRIBED(ZkGPGSSettings)

bool ZkGPGSSettings::IsGpgsEnabled() const {
    return isGpgsEnabled && Halvex::PlatformInfo::Target == Halvex::AndroidTarget::GooglePlay;
}

}
