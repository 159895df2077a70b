#pragma once

#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/CustomPreferences.h"
#include "framework/general/storage/IStatisticsManager.h"

namespace Modules::General {

// Keeps the framework's switches and counters in the preferences.
class StatisticsManager : public IStatisticsManager {
public:
    bool IsVibrationEnabled() const override { return CustomPreferences::GetBool(Vibration, true); }
    void SetVibrationEnabled(bool value) override { CustomPreferences::SetBool(Vibration, value); }
    bool IsMusicEnabled() const override { return CustomPreferences::GetBool(Music, true); }
    void SetMusicEnabled(bool value) override { CustomPreferences::SetBool(Music, value); }
    bool IsSoundEnabled() const override { return CustomPreferences::GetBool(Sound, true); }
    void SetSoundEnabled(bool value) override { CustomPreferences::SetBool(Sound, value); }
    int CurrentLevelNumber() const override { return CustomPreferences::GetInt(Level, 1); }
    void SetCurrentLevelNumber(int value) override {
        if (value == CurrentLevelNumber()) return;
        CustomPreferences::SetInt(Level, value);
        Raise(OnCurrentLevelChanged, value);
    }
    int CurrentKeysCount() const override { return CustomPreferences::GetInt(Keys); }
    void SetCurrentKeysCount(int value) override { CustomPreferences::SetInt(Keys, value); }
    int CurrentStarsCount() const override { return CustomPreferences::GetInt(Stars); }
    void SetCurrentStarsCount(int value) override { CustomPreferences::SetInt(Stars, value); }
    int SoftCurrency() const override { return CustomPreferences::GetInt(Currency); }
    void SetSoftCurrency(int value) override { CustomPreferences::SetInt(Currency, value); }
    std::string CountryCode() const override { return CustomPreferences::GetString(Country); }
    void SetCountryCode(const std::string& value) override { CustomPreferences::SetString(Country, value); }
    bool IsLocatedInChina() const override { return CountryCode() == "ch"; }

private:
    static constexpr const char *Vibration = "settings_vibration_state", *Music = "settings_music_state",
                                *Sound = "settings_sound_state", *Level = "current_level_number",
                                *Keys = "current_keys_count", *Stars = "current_stars_count",
                                *Currency = "soft_currency", *Country = "country_code";
    DESCRIBE(StatisticsManager, (IStatisticsManager))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IStatisticsManager>(type, -10); }
};

}
