#pragma once

#include "platform/device/ZkVibrationSettings.h"

namespace Modules::General {

// Lets the phone vibrate, unless the player has switched that off.
class ZkVibrationManager {
public:
    static bool IsVibrationEnabled();
    // The player's choice reaches the disk at the next save of the preferences.
    static void SetVibrationEnabled(bool value);
    static bool IsAnyVibrationAvailable() { return true; }
    // Other platforms know which types the device can play; this one plays every type and doesn't tell.
    static bool IsVibrationAvailable(VibrationType) { return false; }
    static void Initialize() {}
    static void PlayVibration(VibrationType type);
};

}
