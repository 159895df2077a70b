/*
 * Plays a vibration only after several gates have let it through: the player's stored choice, the
 * general switch in the settings, and a preset for the type that isn't disabled. The preset's
 * numbers then go to the plug-in unchanged, so Pop sends 15 milliseconds, amplitude 10 and true.
 */
#include "platform/device/ZkVibrationManager.h"

#include "framework/general/storage/CustomPreferences.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::General {

static constexpr const char* VibrationKey = "Vibration";

// A player who has never chosen counts as having vibration on.
bool ZkVibrationManager::IsVibrationEnabled() { return CustomPreferences::GetBool(VibrationKey, true); }
void ZkVibrationManager::SetVibrationEnabled(bool value) { CustomPreferences::SetBool(VibrationKey, value); }

void ZkVibrationManager::PlayVibration(VibrationType type) {
    if (!IsVibrationEnabled() || type == VibrationType::None) return;
    auto settings = ZkVibrationSettings::Instance();
    if (!settings->IsVibrationOn()) return;
    const AndroidVibrationPreset* preset = settings->GetAndroidVibrationPreset(type);
    if (!preset || preset->disabled) return;
    ZkAndroidJavaSingletone<ZkVibrationManager>::CallStatic(
        "ZkVibrationManagerPlayVibration", preset->milliseconds, preset->amplitude, preset->lowAmplitude);
}

}
