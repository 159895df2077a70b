/*
 * Holds the vibration types and the preset that describes each one on Android. The list of presets
 * is the described, editable data, while the map is derived from it for lookups by type.
 * ZkVibrationManager asks the general switch first and then fetches a preset.
 */
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::General {

// Each value has its own explicit number, so adding a type in between doesn't shift the others.
ENUMERATION(VibrationType, None = 0, Standard = 1, Alert = 2, Peek = 10, Pop = 11, Cancel = 12, TryAgain = 13,
    Failed = 14, NotificationSuccess = 100, NotificationWarning = 101, NotificationError = 102, ImpactLight = 103,
    ImpactMedium = 104, ImpactHeavy = 105, Selection = 106)

struct AndroidVibrationPreset {
    // The rows of vibrationSettingsList are filled by position, so the order of these fields must
    // match them.
    VibrationType type{};
    std::int64_t milliseconds = 0;
    int amplitude = 0;
    bool lowAmplitude = false;
    // PlayVibration treats a disabled preset like a missing one. The rows below leave this field
    // out and so stay enabled.
    bool disabled = false;
    DESCRIBE(AndroidVibrationPreset, (), type, milliseconds, amplitude, lowAmplitude, disabled)
};

// How each kind of vibration feels.
class ZkVibrationSettings : public ScriptableSingleton<ZkVibrationSettings> {
public:
    // The switch of the settings themselves, apart from the player's choice, which
    // ZkVibrationManager keeps in the preferences. Both must be on.
    bool IsVibrationOn() const { return isVibrationOn; }
    // Each type stands here once at most. What changes after the first question doesn't count.
    const std::map<VibrationType, AndroidVibrationPreset>& DefaultAndroidPresets();
    // Rebuilds the map from the list even if it exists already; this is the way to make later
    // changes to the list count.
    void SetDefaultAndroidPresets();
    // Null for a type without one.
    const AndroidVibrationPreset* GetAndroidVibrationPreset(VibrationType type);

private:
    // Without a value until the first question, which tells "not built yet" apart from a map built
    // from an empty list.
    std::optional<std::map<VibrationType, AndroidVibrationPreset>> defaultAndroidPresets;
    bool isVibrationOn = true;
    // One row for each type but None. ImpactHeavy, for example, lasts 35 milliseconds with
    // amplitude 200 and lowAmplitude false.
    std::vector<AndroidVibrationPreset> vibrationSettingsList{
        {VibrationType::Pop, 15, 10, true},
        {VibrationType::Peek, 15, 10, true},
        {VibrationType::NotificationError, 15, 20, true},
        {VibrationType::NotificationSuccess, 15, 20, true},
        {VibrationType::NotificationWarning, 15, 20, true},
        {VibrationType::ImpactLight, 10, 25, true},
        {VibrationType::ImpactMedium, 15, 100, false},
        {VibrationType::ImpactHeavy, 35, 200, false},
        {VibrationType::Selection, 15, 15, true},
        {VibrationType::Failed, 150, 70, false},
        {VibrationType::Cancel, 50, 70, false},
        {VibrationType::TryAgain, 150, 50, false},
        {VibrationType::Standard, 150, 50, false},
        {VibrationType::Alert, 150, 50, false},
    };

    // The derived map is left out of the description, as it can be rebuilt from the list.
    DESCRIBE(ZkVibrationSettings, ScriptableSingleton<ZkVibrationSettings>, isVibrationOn, vibrationSettingsList)
};

}
