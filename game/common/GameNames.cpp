#include "game/common/GameNames.h"

#include "framework/general/settings/Deployment.h"

namespace Game::ApplicationURLs {

using Modules::General::Deployment::Get;

std::string AndroidAppURL() { return Modules::General::Deployment::GetSecureAddress("urls.android", "Rating"); }
std::string IosAppURL() { return Get("urls.ios"); }
std::string TermOfUse() { return Get("urls.terms"); }
std::string PrivacyPolicy() { return Get("urls.privacy"); }

}

namespace Game {

DESCRIBED(UserGroupInfo)
DESCRIBED(UserGroupsSettings)

}
