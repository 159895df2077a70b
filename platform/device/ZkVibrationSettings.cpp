/*
 * Builds a lookup table by type from the list of presets, at the first question or whenever
 * SetDefaultAndroidPresets is called.
 */
#include "platform/device/ZkVibrationSettings.h"

#include "engine/core/Errors.h"

namespace Modules::General {

DESCRIBED(AndroidVibrationPreset)
DESCRIBED(ZkVibrationSettings)

const std::map<VibrationType, AndroidVibrationPreset>& ZkVibrationSettings::DefaultAndroidPresets() {
    if (!defaultAndroidPresets) SetDefaultAndroidPresets();
    return *defaultAndroidPresets;
}

void ZkVibrationSettings::SetDefaultAndroidPresets() {
    std::map<VibrationType, AndroidVibrationPreset> presets;
    // A type listed twice throws. The table is filled in a local map and moved in at the end, so a
    // failure leaves the previous one as it was.
    for (const auto& preset : vibrationSettingsList)
        if (!presets.emplace(preset.type, preset).second)
            throw Engine::DuplicateKeyError("An item with the same key has already been added.");
    defaultAndroidPresets = std::move(presets);
}

// The pointer leads into the table and is valid until SetDefaultAndroidPresets replaces it.
const AndroidVibrationPreset* ZkVibrationSettings::GetAndroidVibrationPreset(VibrationType type) {
    auto found = DefaultAndroidPresets().find(type);
    return found == DefaultAndroidPresets().end() ? nullptr : &found->second;
}

}
