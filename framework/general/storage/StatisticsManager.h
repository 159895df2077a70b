#pragma once

#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/CustomPreferences.h"
#include "framework/general/storage/IStatisticsManager.h"

namespace Modules::General {

class StatisticsManager : public IStatisticsManager {
public:
    bool IsVibrationEnabled() const override { return CustomPreferences::GetBool("settings_vibration_state", true); }
    void SetVibrationEnabled(bool value) override { CustomPreferences::SetBool("settings_vibration_state", value); }
    bool IsMusicEnabled() const override { return CustomPreferences::GetBool("settings_music_state", true); }
    void SetMusicEnabled(bool value) override { CustomPreferences::SetBool("settings_music_state", value); }
    bool IsSoundEnabled() const override { return CustomPreferences::GetBool("settings_sound_state", true); }
    void SetSoundEnabled(bool value) override { CustomPreferences::SetBool("settings_sound_state", value); }
    int CurrentLevelNumber() const override { return CustomPreferences::GetInt("current_level_number", 1); }
    void SetCurrentLevelNumber(int value) override {
        if (value == CurrentLevelNumber()) return;
        CustomPreferences::SetInt("current_level_number", value);
        OnCurrentLevelChanged(value);
    }
    int CurrentKeysCount() const override { return CustomPreferences::GetInt("current_keys_count"); }
    void SetCurrentKeysCount(int value) override { CustomPreferences::SetInt("current_keys_count", value); }
    int CurrentStarsCount() const override { return CustomPreferences::GetInt("current_stars_count"); }
    void SetCurrentStarsCount(int value) override { CustomPreferences::SetInt("current_stars_count", value); }
    int SoftCurrency() const override { return CustomPreferences::GetInt("soft_currency"); }
    void SetSoftCurrency(int value) override { CustomPreferences::SetInt("soft_currency", value); }
    std::string CountryCode() const override { return CustomPreferences::GetString("country_code"); }
    void SetCountryCode(const std::string& value) override { CustomPreferences::SetString("country_code", value); }
    bool IsLocatedInChina() const override { return CountryCode() == "ch"; }

private:
    DESCRIBE(StatisticsManager, (IStatisticsManager))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(-10, Engine::TypeOf<IStatisticsManager>()));
    }
};

}
