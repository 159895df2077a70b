#pragma once

#include "engine/core/Type.h"
#include "framework/general/storage/IStatisticsManager.h"

namespace Modules::General {

// Keeps the framework's switches and counters in the preferences.
class StatisticsManager : public IStatisticsManager {
public:
    bool IsVibrationEnabled() const override;
    void SetVibrationEnabled(bool value) override;
    bool IsMusicEnabled() const override;
    void SetMusicEnabled(bool value) override;
    bool IsSoundEnabled() const override;
    void SetSoundEnabled(bool value) override;
    int CurrentLevelNumber() const override;
    void SetCurrentLevelNumber(int value) override;
    int CurrentKeysCount() const override;
    void SetCurrentKeysCount(int value) override;
    int CurrentStarsCount() const override;
    void SetCurrentStarsCount(int value) override;
    int SoftCurrency() const override;
    void SetSoftCurrency(int value) override;
    std::string CountryCode() const override;
    void SetCountryCode(const std::string& value) override;
    bool IsLocatedInChina() const override;

private:
    DESCRIBE(StatisticsManager, (IStatisticsManager))
    static void DescribeAttributes(Engine::Type& type);
};

}
