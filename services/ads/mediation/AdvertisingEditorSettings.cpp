/*
 * Answers which density, which modules and which module settings the simulated advertisements use,
 * from the values held in the settings object.
 */
#include "services/ads/mediation/AdvertisingEditorSettings.h"

namespace Modules::Advertising {

DESCRIBED(AdModuleSettings::AdCloseStatusHotKey)
DESCRIBED(AdModuleSettings)
DESCRIBED(CustomBannerSettings)
DESCRIBED(VideoSettings)
DESCRIBED(AdvertisingEditorSettings)

int CustomBannerSettings::CurrentDeviceDPI() const {
    if (currentDeviceDPI != DeviceDPI::Custom && currentDeviceDPI != DeviceDPI::None)
        return static_cast<int>(currentDeviceDPI);
    // Zero means that no custom density was given, so Custom and None then both yield 463.
    return customDeviceDPI ? customDeviceDPI : static_cast<int>(DeviceDPI::IphoneX);
}

std::vector<AdModule> AdvertisingEditorSettings::SupportedModules() const {
    std::vector<AdModule> modules;
    for (AdModule module : {AdModule::Banner, AdModule::Interstitial, AdModule::RewardedVideo})
        if (supportedModules & static_cast<int>(module)) modules.push_back(module);
    return modules;
}

const AdModuleSettings& AdvertisingEditorSettings::SettingsOf(AdModule module) const {
    // The banner's settings derive from AdModuleSettings, so this returns a reference to their
    // base part and copies nothing.
    if (module == AdModule::Banner) return customBannerSettings;
    return module == AdModule::Interstitial ? interstitialModuleSettings : rewardedVideoModuleSettings;
}

}
