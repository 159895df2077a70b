/*
 * Holds the settings that steer the simulated advertisements: when they load, how they close, how
 * long they last and where a banner lies. Settings common to the modules sit in a base struct,
 * which the banner's settings extend with size, place and device. One settings object joins them,
 * and its accessors hand out references, so a reader sees the stored values themselves and not a
 * snapshot.
 */
#pragma once

#include "framework/general/abstraction/Advertising.h"
#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::Advertising {

using General::Abstraction::AdActionResultType;
using General::Abstraction::AdModule;

// How simulated advertisements of one module come and go.
struct AdModuleSettings {
    // A key that closes the advertisement with a result of one's choice.
    struct AdCloseStatusHotKey {
        int hotkey = 27; // an Engine::Key
        AdActionResultType closeResultType = AdActionResultType::Success;
        DESCRIBE(AdCloseStatusHotKey, (), hotkey, closeResultType)
    };
    int firstLoadDelay = 1, reloadDelay = 2; // seconds
    // Starts with one default element rather than an empty list, so fresh settings already have a
    // key that closes with Success.
    std::vector<AdCloseStatusHotKey> hotKeys = std::vector<AdCloseStatusHotKey>(1);
    DESCRIBE(AdModuleSettings, (), firstLoadDelay, reloadDelay, hotKeys)
};

// The place of a simulated banner on the device that it pretends to be on. Sizes are pixels for 160 dots per inch.
struct CustomBannerSettings : AdModuleSettings {
    enum class BannerSizeType {
        BannerType_320x50,
        BannerType_300x250,
        BannerType_728x90,
        BannerType_160x600,
        BannerType_Custom
    };
    enum class BannerPosition { Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight };
    // The number is the density; those without one of their own take the custom density.
    enum class DeviceDPI {
        // None has no density to give: CurrentDeviceDPI treats it like Custom. The 465 beside
        // Custom only tells it apart and is not returned as a density.
        None = 0,
        Iphone5 = 326,
        Iphone7Plus = 401,
        IphoneX = 463,
        IphoneXr = 324,
        IphoneXsMax = 456,
        SamsungS8 = 568,
        XiaomiRN5 = 403,
        Custom = 465
    };

    BannerSizeType sizeType = BannerSizeType::BannerType_320x50;
    BannerPosition position = BannerPosition::Bottom;
    // Read only when sizeType is none of the four fixed sizes. It is scaled by density just as
    // they are.
    Engine::Vector2 customBannerSize{0};
    bool useNotchArea = true;
    // The notch and home button sizes are added to the banner's shift as they stand, after the
    // density scaling: 63 moves the banner by 63 at any density.
    float notchAreaSize = 63;
    bool useHomeButtonArea = true;
    float homeButtonAreaSize = 44;
    DeviceDPI currentDeviceDPI = DeviceDPI::IphoneX;
    // Counts only while currentDeviceDPI is Custom or None. Zero falls back to the density of
    // IphoneX.
    int customDeviceDPI = 0;

    // Yields zero when the area is switched off, so that callers can add it without asking first.
    float NotchAreaSize() const { return useNotchArea ? notchAreaSize : 0; }
    float HomeButtonAreaSize() const { return useHomeButtonArea ? homeButtonAreaSize : 0; }
    int CurrentDeviceDPI() const;
    DESCRIBE(CustomBannerSettings, (AdModuleSettings), sizeType, position, customBannerSize, useNotchArea,
        notchAreaSize, useHomeButtonArea, homeButtonAreaSize, currentDeviceDPI, customDeviceDPI)
};
DESCRIBE_ENUM(CustomBannerSettings::BannerSizeType, BannerType_320x50, BannerType_300x250, BannerType_728x90,
    BannerType_160x600, BannerType_Custom)
DESCRIBE_ENUM(CustomBannerSettings::BannerPosition, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight)
DESCRIBE_ENUM(CustomBannerSettings::DeviceDPI, None, Iphone5, Iphone7Plus, IphoneX, IphoneXr, IphoneXsMax, SamsungS8,
    XiaomiRN5, Custom)

struct VideoSettings {
    float fullScreenAdDuration = 15, interstitialCloseButtonDelay = 5; // seconds
    bool shouldUseUnscaledDeltaTime = false;
    DESCRIBE(VideoSettings, (), fullScreenAdDuration, interstitialCloseButtonDelay, shouldUseUnscaledDeltaTime)
};

class AdvertisingEditorSettings : public General::ScriptableSingleton<AdvertisingEditorSettings> {
public:
    std::vector<AdModule> SupportedModules() const;
    const CustomBannerSettings& BannerSettings() const { return customBannerSettings; }
    const VideoSettings& GetVideoSettings() const { return videoSettings; }
    const AdModuleSettings& SettingsOf(AdModule module) const;

private:
    // The default 7 sets the three lowest bits. SupportedModules tests it against the number of
    // each module, and a module whose bit is clear gets no simulated counterpart.
    int supportedModules = 7; // bits of AdModule
    CustomBannerSettings customBannerSettings;
    VideoSettings videoSettings;
    AdModuleSettings interstitialModuleSettings, rewardedVideoModuleSettings;
    DESCRIBE(AdvertisingEditorSettings, General::ScriptableSingleton<AdvertisingEditorSettings>, supportedModules,
        customBannerSettings, videoSettings, interstitialModuleSettings, rewardedVideoModuleSettings)
};

}
