#pragma once

#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/common/Preference.h"
#include "platform/device/ZkVibrationSettings.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// Which vibration belongs to which event.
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
    static inline const Preference<bool> IsEnabled{"is_taptic_enabled", true};

    // Does nothing for events without a vibration.
    void PlayTaptic(TapticEventType type);

protected:
    void OnEnable() override;

private:
    Engine::Ref<TapticSettings> settings;
    DESCRIBE(TapticManager, SingletonBehaviour<TapticManager>, settings)
};

}
