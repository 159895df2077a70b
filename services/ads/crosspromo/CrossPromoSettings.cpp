#include "services/ads/crosspromo/CrossPromoSettings.h"

#include "engine/core/Log.h"
#include "framework/general/settings/Deployment.h"
#include "services/ads/crosspromo/ApiClient.h"

namespace CrossPromo {

namespace Deployment = Modules::General::Deployment;

DESCRIBED(CrossPromoSettings)

std::shared_ptr<ApiClient> CrossPromoSettings::CreateApiClient() const {
    std::string server = Deployment::GetSecureAddress("crosspromo.server", "Cross-promotion"),
                appId = Deployment::Get("crosspromo.app"), secretKey = Deployment::Get("crosspromo.secret");
    if (server.empty()) return nullptr;
    if (appId.empty() || secretKey.empty()) {
        Engine::Log::Information("Cross-promotion is off: its login isn't set.");
        return nullptr;
    }
    return std::make_shared<ApiClient>(server + "/api", appId, secretKey);
}

}
