#include "services/analytics/privacy/ZkPrivacySettings.h"

#include <regex>

#include "engine/core/Errors.h"
#include "engine/device/Application.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/settings/Deployment.h"

namespace Modules::Privacy {

namespace Deployment = General::Deployment;

DESCRIBED(ZkPrivacySettings)

static std::string ForThisBuild(const std::string& name) {
    return (Engine::Application::IsDebugBuild() ? "consent.development." : "consent.") + name;
}

std::string ZkPrivacySettings::AppId() {
    static bool isVerified = false;
    std::string id = Deployment::Get("consent.app");
    if (isVerified) return id;
    static const std::regex form(R"(com\.[a-z0-9_]+\.[a-z0-9_]+)");
    if (id.empty())
        General::CustomDebug::LogWarning("AppId in privacy plugin settings is empty!");
    else if (!std::regex_match(id, form))
        throw Engine::InvalidDataError("AppId in privacy plugin settings has incorrect format!");
    else
        isVerified = true;
    return id;
}

std::string ZkPrivacySettings::SecretKey() { return Deployment::Get(ForThisBuild("key")); }

std::string ZkPrivacySettings::ServerUri() {
    std::string server = Deployment::GetSecureAddress(ForThisBuild("server"), "The store of players' consent");
    return server.empty() ? server : server + "/api";
}

std::string ZkPrivacySettings::TermsOfUseUri() {
    return Deployment::GetSecureAddress("urls.terms", "The page of the terms");
}
std::string ZkPrivacySettings::PublisherId() { return Deployment::Get("consent.publisher"); }

}
