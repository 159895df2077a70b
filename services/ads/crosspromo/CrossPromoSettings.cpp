#include "services/ads/crosspromo/CrossPromoSettings.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "framework/general/settings/Deployment.h"
#include "phone/Java.h"
#include "services/ads/crosspromo/ApiClient.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

namespace Deployment = Modules::General::Deployment;

DESCRIBED(CrossPromoSettings)

std::shared_ptr<ApiClient> CrossPromoSettings::CreateApiClient() const {
    std::string server = Deployment::GetSecureAddress("crosspromo.server", "Cross-promotion"),
                appId = Deployment::Get("crosspromo.app"), secretKey = Deployment::Get("crosspromo.secret");
    if (server.empty()) return nullptr;
    if (appId.empty() || secretKey.empty())
        return Engine::Log::Information("Cross-promotion is off: its login isn't set."), nullptr;
    return std::make_shared<ApiClient>(server + "/api", appId, secretKey);
}

std::string CrossPromoDebug::BuildMassage(std::string_view tag, std::string_view message) {
    return std::string(Tags::CrossPromo) + std::string(tag) + " :: " + std::string(message);
}

void CrossPromoDebug::Log(std::string_view tag, std::string_view message) {
    if (CrossPromoSettings::Instance()->IsDebug()) Modules::General::CustomDebug::Log(BuildMassage(tag, message));
}

bool CrossPromoUtils::IsApplicationInstalled(const std::string& identifier) {
    if (identifier.empty()) throw Engine::ArgumentNullError("identifier");
    static const Phone::JavaClass utils("com.quorvane.crosspromo.CrossPromoUtils");
    return utils.CallStatic<bool>("isApplicationInstalled", {identifier});
}

}
