#include "game/spare/GameNames.h"

#include "framework/general/settings/Deployment.h"

namespace Game {

using Modules::General::Deployment::Get;

std::string ApplicationURLs::IosAppURL() { return Get("urls.ios"); }
std::string ApplicationURLs::TermOfUse() { return Get("urls.terms"); }
std::string ApplicationURLs::PrivacyPolicy() { return Get("urls.privacy"); }

}
