#include "framework/foundation/AppProfile.h"

#include "engine/assets/Resources.h"
#include "engine/core/DateTime.h"
#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"

namespace Halvex {

namespace Application {

Engine::Ref<AppProfile> AppProfile::Instance() {
    static Engine::Ref<AppProfile> instance;
    if (!instance && Engine::Resources::Has(ASSET_PATH)) instance = Engine::Resources::Load<AppProfile>(ASSET_PATH);
    if (!instance) throw Engine::InvalidOperationError(std::string(ASSET_PATH) + " asset is not found");
    return instance;
}

const std::string& AppProfile::Identifier() {
    if (!identifier) identifier = Engine::Guid::New().ToText();
    return *identifier;
}

void AppProfile::ResetTimestamp() { timestamp = Engine::DateTime::UtcNow().Ticks(); }

}

Engine::Ref<AppProfile> AppProfile::Instance() {
    auto profile = Engine::Make<GooglePlayAppProfile>();
    profile->BundleId = Engine::Application::Identifier;
    return profile;
}

template <class T> static Engine::Ref<T> InstanceAs() {
    if (auto profile = AppProfile::Instance().As<T>()) return profile;
    throw Engine::InvalidCastError("Specified cast is not valid.");
}
Engine::Ref<AndroidAppProfile> AppProfile::Android() { return InstanceAs<AndroidAppProfile>(); }
Engine::Ref<GooglePlayAppProfile> AppProfile::GooglePlay() { return InstanceAs<GooglePlayAppProfile>(); }
Engine::Ref<IosAppProfile> AppProfile::Ios() { return InstanceAs<IosAppProfile>(); }

std::string AndroidAppProfile::GetSharedFilesProviderAuthorities() const {
    std::string authorities = BundleId + ".halvex.sharedfilesprovider";
    Engine::Log::Information(authorities);
    return authorities;
}

std::string GooglePlayAppProfile::GetApplicationPageUrl(AppUrlType urlType, const std::string& storeIdentifier) const {
    std::string start =
        urlType == AppUrlType::Http ? "https://play.google.com/store/apps/details?id=" : "market://details?id=";
    return start + (storeIdentifier.empty() ? BundleId : storeIdentifier);
}

std::string IosAppProfile::Page(const std::string& storeIdentifier, const std::string& query) const {
    return "https://apps.apple.com/app/id" + (storeIdentifier.empty() ? ProductAppleId : storeIdentifier) + "?" + query;
}

}

namespace Halvex::Application {

DESCRIBED(AppProfile)

}
