#include "game/common/GameNames.h"

#include "framework/general/settings/Deployment.h"

std::string Game::ApplicationURLs::AndroidAppURL() {
    return Modules::General::Deployment::GetSecureAddress("urls.android", "Rating");
}
