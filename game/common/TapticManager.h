#pragma once

#include "framework/general/helpers/SingletonBehaviour.h"
#include "platform/device/ZkVibrationSettings.h"

namespace Game {

// What the player feels.
enum class TapticEventType {
    None = 0,
    ReleasePolygon = 1,
    InsertPolygon = 2,
    EnableTaptic = 3,
    LevelLaunch = 4,
    BoosterUse = 5,
    ScrollPolygon = 6,
    ScrollFragment = 7,
    FillFragment = 8,
    AchievementShow = 9,
    UiButton = 10,
    FragmentCentered = 11,
    CompletedArt = 13,
    SettingsEnable = 14,
    SettingsDisable = 15,
    HintArrowClick = 16,
    BoosterTutorAnimation = 17,
    FragmentScrollOpen = 18,
};
DESCRIBE_ENUM(TapticEventType, None, ReleasePolygon, InsertPolygon, EnableTaptic, LevelLaunch, BoosterUse,
    ScrollPolygon, ScrollFragment, FillFragment, AchievementShow, UiButton, FragmentCentered, CompletedArt,
    SettingsEnable, SettingsDisable, HintArrowClick, BoosterTutorAnimation, FragmentScrollOpen)

class TapticSettings : public Engine::Asset {
public:
    const std::map<TapticEventType, Modules::General::VibrationType>& TapticDictionary() const {
        return tapticDictionary;
    }

private:
    std::map<TapticEventType, Modules::General::VibrationType> tapticDictionary;
    DESCRIBE(TapticSettings, Engine::Asset, tapticDictionary)
};

// Turns events of the game into vibrations, while the player wants them.
class TapticManager : public Modules::General::SingletonBehaviour<TapticManager> {
public:
    // Silent for events without a vibration.
    void PlayTaptic(TapticEventType type);

private:
    Engine::Ref<TapticSettings> settings;
    DESCRIBE(TapticManager, SingletonBehaviour<TapticManager>, settings)
};

}
