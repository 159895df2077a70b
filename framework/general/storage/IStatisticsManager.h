#pragma once

#include <string>

#include "engine/core/Event.h"

namespace Modules::General {

// The framework's few switches and counters.
class IStatisticsManager : public Engine::EventOwner<IStatisticsManager> {
public:
    Engine::EventOf<IStatisticsManager, int> OnCurrentLevelChanged;
    virtual bool IsVibrationEnabled() const = 0;
    virtual void SetVibrationEnabled(bool value) = 0;
    virtual bool IsMusicEnabled() const = 0;
    virtual void SetMusicEnabled(bool value) = 0;
    virtual bool IsSoundEnabled() const = 0;
    virtual void SetSoundEnabled(bool value) = 0;
    virtual int CurrentLevelNumber() const = 0;
    virtual void SetCurrentLevelNumber(int value) = 0;
    virtual int CurrentKeysCount() const = 0;
    virtual void SetCurrentKeysCount(int value) = 0;
    virtual int CurrentStarsCount() const = 0;
    virtual void SetCurrentStarsCount(int value) = 0;
    virtual int SoftCurrency() const = 0;
    virtual void SetSoftCurrency(int value) = 0;
    virtual std::string CountryCode() const = 0;
    virtual void SetCountryCode(const std::string& value) = 0;
    virtual bool IsLocatedInChina() const = 0; // whether the code is "ch"
};

}
