#pragma once

#include "framework/general/abstraction/Analytics.h"

// The events that every game reports in the same form. Each carries the id of the current session.
namespace Modules::Analytics::CommonEvents {

using General::Abstraction::EventParameters;

ENUMERATION(LevelResult, Complete, Fail, Exit, Reload, Skip)

ENUMERATION(UnlockType, Free = 0, Ads = 2, Progress, Roulette, DailyGift, Other)

// What happens to advertisements. Events are named after the service that brings them and their module.
void SendAdRequest(const std::string& serviceName, const std::string& adModule, const std::string& adIdentifier);
void SendAdRespond(const std::string& serviceName, const std::string& adModule, int delay, const std::string& result,
    const std::string& error, const std::string& adIdentifier);
void SendImpressionData(const std::string& serviceName, const std::string& impressionJsonData,
    const std::string& adIdentifier, float revenue);
void SendAdShow(const std::string& serviceName, const std::string& adModule, const std::string& result, int delay,
    const std::string& error, const std::string& adIdentifier, const std::string& placement);
void SendAdClick(const std::string& serviceName, const std::string& adModule, const std::string& adIdentifier,
    const std::string& placement);
void SendAdExpire(
    const std::string& serviceName, const std::string& adModule, int delay, const std::string& adIdentifier);
void SendAdAvailabilityCheck(
    const std::string& serviceName, const std::string& adModule, bool isAvailable, const std::string& placement);

void SendSessionStart(); // begins a new session id
void SendSessionFinish(int sessionLengthInSeconds);

// Optional parameters never replace the event's own.
void SendLevelStart(int levelNumber, const std::string& levelId = {}, const EventParameters& optional = {});
void SendLevelFinish(int levelNumber, int levelTimeInSeconds, LevelResult result, const std::string& levelId = {},
    const EventParameters& optional = {});
void SendSubLevelStart(int levelNumber, int subLevelNumber, const std::string& levelId = {});
void SendSubLevelFinish(
    int levelNumber, int subLevelNumber, int matchTimeInSeconds, LevelResult result, const std::string& levelId = {});
void SendUnlockContent(
    int levelNumber, UnlockType unlockType, const std::string& contentCategory, const std::string& contentName);

}

// Reports the sessions of the game, and that a player came back on the first and the second day.
namespace Modules::Analytics::CommonGameAnalyticsTracker {
// To be called once, when the analytics services have started.
void Initialize();
}
