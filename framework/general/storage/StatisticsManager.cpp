#include "framework/general/storage/StatisticsManager.h"

#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/CustomPreferences.h"

namespace Modules::General {

DESCRIBED(StatisticsManager)

void StatisticsManager::DescribeAttributes(Engine::Type& type) {
    type.AddAttribute(InitQueueServiceAttribute(-10, &Engine::TypeOf<IStatisticsManager>));
}

static constexpr const char *Vibration = "settings_vibration_state", *Music = "settings_music_state",
                            *Sound = "settings_sound_state", *Level = "current_level_number",
                            *Keys = "current_keys_count", *Stars = "current_stars_count", *Currency = "soft_currency",
                            *Country = "country_code";

bool StatisticsManager::IsVibrationEnabled() const { return CustomPreferences::GetBool(Vibration, true); }
void StatisticsManager::SetVibrationEnabled(bool value) { CustomPreferences::SetBool(Vibration, value); }
bool StatisticsManager::IsMusicEnabled() const { return CustomPreferences::GetBool(Music, true); }
void StatisticsManager::SetMusicEnabled(bool value) { CustomPreferences::SetBool(Music, value); }
bool StatisticsManager::IsSoundEnabled() const { return CustomPreferences::GetBool(Sound, true); }
void StatisticsManager::SetSoundEnabled(bool value) { CustomPreferences::SetBool(Sound, value); }

int StatisticsManager::CurrentLevelNumber() const { return CustomPreferences::GetInt(Level, 1); }
void StatisticsManager::SetCurrentLevelNumber(int value) {
    if (value == CurrentLevelNumber()) return;
    CustomPreferences::SetInt(Level, value);
    Raise(OnCurrentLevelChanged, value);
}
int StatisticsManager::CurrentKeysCount() const { return CustomPreferences::GetInt(Keys); }
void StatisticsManager::SetCurrentKeysCount(int value) { CustomPreferences::SetInt(Keys, value); }
int StatisticsManager::CurrentStarsCount() const { return CustomPreferences::GetInt(Stars); }
void StatisticsManager::SetCurrentStarsCount(int value) { CustomPreferences::SetInt(Stars, value); }
int StatisticsManager::SoftCurrency() const { return CustomPreferences::GetInt(Currency); }
void StatisticsManager::SetSoftCurrency(int value) { CustomPreferences::SetInt(Currency, value); }

std::string StatisticsManager::CountryCode() const { return CustomPreferences::GetString(Country); }
void StatisticsManager::SetCountryCode(const std::string& value) { CustomPreferences::SetString(Country, value); }
bool StatisticsManager::IsLocatedInChina() const { return CountryCode() == "ch"; }

}
