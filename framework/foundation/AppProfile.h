#pragma once

#include <optional>

#include "engine/assets/Asset.h"

namespace Halvex {

namespace Application {

// What a build says about itself.
class AppProfile : public Engine::Asset {
public:
    static constexpr const char* ASSET_PATH = "AppProfile";
    // The resource of that name; throws InvalidOperationError when it is missing.
    static Engine::Ref<AppProfile> Instance();

    const std::string& Identifier(); // random, unless it is stored
    const std::string& ProfileName() const { return profileName; }
    void SetProfileName(const std::string& value) {
        profileName = value;
        SetName(value);
    }
    std::string GetNameOrIdentifier() { return profileName.empty() ? Identifier() : profileName; }
    std::int64_t Timestamp() const { return timestamp; } // ticks
    void ResetTimestamp();

    std::string CompanyName, ProductName, ProductVersion, BundleId;

private:
    std::optional<std::string> identifier;
    std::int64_t timestamp = 0;
    std::string profileName;
    DESCRIBE(AppProfile, Engine::Asset, identifier, timestamp, Engine::Named(profileName, "name"), CompanyName,
        ProductName, ProductVersion, BundleId)
};

}

enum class AppUrlType { PlatformDefault, Http, AppLink };

class AndroidAppProfile;
class GooglePlayAppProfile;
class IosAppProfile;

// The profile of a platform, which knows the pages of its store. Without an identifier they are the program's own.
class AppProfile : public Application::AppProfile {
public:
    // The profile of this build, made anew at every call.
    static Engine::Ref<AppProfile> Instance();
    // This build's profile as a certain kind; throws InvalidCastError when it is another one.
    static Engine::Ref<AndroidAppProfile> Android();
    static Engine::Ref<GooglePlayAppProfile> GooglePlay();
    static Engine::Ref<IosAppProfile> Ios();

    // Empty for a platform without a store.
    virtual std::string GetApplicationPageUrl(AppUrlType, const std::string& = {}) const { return {}; }
    virtual std::string GetApplicationReviewPageUrl(AppUrlType, const std::string& = {}) const { return {}; }
};

class AndroidAppProfile : public AppProfile {
public:
    int BundleVersionCode = 1;
    // Who may hand files of this program to others.
    std::string GetSharedFilesProviderAuthorities() const;
};

class GooglePlayAppProfile final : public AndroidAppProfile {
public:
    std::string GetApplicationPageUrl(AppUrlType urlType, const std::string& storeIdentifier = {}) const override;
    std::string GetApplicationReviewPageUrl(
        AppUrlType urlType, const std::string& storeIdentifier = {}) const override {
        return GetApplicationPageUrl(urlType, storeIdentifier);
    }
};

class IosAppProfile final : public AppProfile {
public:
    std::string ProductDisplayName, ProductAppleId;
    int BuildNumber = 0;
    bool ReceiveMemoryWarnings = true;
    std::string GetApplicationPageUrl(AppUrlType, const std::string& storeIdentifier = {}) const override {
        return Page(storeIdentifier, "mt=8");
    }
    std::string GetApplicationReviewPageUrl(AppUrlType, const std::string& storeIdentifier = {}) const override {
        return Page(storeIdentifier, "action=write-review");
    }

private:
    std::string Page(const std::string& storeIdentifier, const std::string& query) const;
};

class WindowsAppProfile : public AppProfile {
public:
    bool DefaultIsFullScreen = true, DefaultIsNativeResolution = true, ForceToApplyResolution = false;
    int DefaultScreenHeight = 1080, DefaultScreenWidth = 1920;
};
class WindowsStandaloneAppProfile final : public WindowsAppProfile {};
class WindowsSteamAppProfile final : public WindowsAppProfile {
public:
    std::uint32_t AppId = 0;
};

}
