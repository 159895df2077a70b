#include "game/player/statistics/CommonStatistics.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/device/WebRequest.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/serialization/JsonConvert.h"
#include "framework/general/settings/Deployment.h"
#include "framework/general/start/Services.h"
#include "game/common/GameNames.h"
#include "game/player/statistics/BoostersTracker.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/CheckServerTimeService.h"
#include "ui/screens/ApplicationEvents.h"

namespace Game {

using Engine::DateTime;
using Engine::TimeSpan;

DESCRIBED(InGameAbTestData)

static constexpr double ToleratedMinutes = 5;
static constexpr float SecondsForAnswer = 30;
static const Preference<DateTime> firstLaunchTime{"first_launch_time", DateTime::Minimum(), true},
    lastOpenDate{"last_open_date"};
DateTime CommonStatistics::FirstLaunchTime() const {
    return firstLaunchTime.IsStored() ? firstLaunchTime.Get() : DateTime::Now();
}
DateTime CommonStatistics::LastOpenDate() const {
    return lastOpenDate.IsStored() ? lastOpenDate.Get() : DateTime::Now();
}
void CommonStatistics::SetLastOpenDate(DateTime value) { lastOpenDate = value; }

void CommonStatistics::CustomAwake() {
    IsFirstMatchAfterLaunch = true;
    if (!firstLaunchTime.IsStored() || firstLaunchTime.Get() > DateTime::Now()) firstLaunchTime = DateTime::Now();
    if (!IsNeedSendRetentionEvents.IsStored()) IsNeedSendRetentionEvents = GameStats().MatchesCount() <= 0;
}

void CommonStatistics::CustomOnEnable() {
    auto service = Modules::General::Services::AbTestService();
    inGameAbTestData = service ? service->GetTestData<InGameAbTestData>() : nullptr;
    isAbTestsInitialized = inGameAbTestData != nullptr;
    OnABGroupReported();
}

void CommonStatistics::CustomStart() {
    StatsManager::Instance()->StartRoutine(CheckServerTime());
    CheckActiveDays();
}

void CommonStatistics::CustomUpdate() {
    if (!isApplicationInFocus) return;
    if (!std::exchange(isNeedSkipDeltaTime, false)) secondsInGameOnCurrentSession += Engine::Time::UnscaledDelta();
}

void CommonStatistics::OnApplicationSuspend(bool isEnteredBackground, bool, TimeSpan) {
    CheckActiveDays();
    CheckMinutesInGame(isEnteredBackground);
    CheckRetentionEvents(isEnteredBackground);
    StatsManager::Instance()->StartRoutine(CheckServerTime());
    AnalyticsStats().SetUserProperty(UserProperties::TotalMinutesInGame, Engine::Text::From(MinutesInGame()));
}

std::shared_ptr<InGameAbTestData> CommonStatistics::GetInGameAbTestData() const {
    if (inGameAbTestData) return inGameAbTestData;
    Modules::General::CustomDebug::LogWarning("Do not use AbTest before initilalized");
    return std::make_shared<InGameAbTestData>();
}

void CommonStatistics::ReportAboutABGroup() { groupNumber = GroupNumber(); }

float CommonStatistics::SecondsInGame() const {
    if (Engine::Approximately(secondsInGame, -1)) secondsInGame = storedSeconds;
    return secondsInGame + secondsInGameOnCurrentSession;
}

void CommonStatistics::SetSecondsInGame(float value) { storedSeconds = secondsInGame = value; }
float CommonStatistics::MinutesInGame() const { return std::floor(SecondsInGame() / 60); }

void CommonStatistics::CheckMinutesInGame(bool isEnteredBackground) {
    if (isEnteredBackground) {
        SetSecondsInGame(SecondsInGame());
        secondsInGameOnCurrentSession = 0;
    } else {
        isNeedSkipDeltaTime = true;
    }
    isApplicationInFocus = !isEnteredBackground;
}

void CommonStatistics::CheckActiveDays() {
    DateTime stored = LastActiveDay, now = DateTime::Now();
    if (stored != DateTime::Minimum() && stored <= now) {
        int days = (now - stored).Days();
        if (days <= 0) return;
        OnDaysPassed(days);
    }
    LastActiveDay = now;
}

void CommonStatistics::CheckRetentionEvents(bool isEnteredBackground) {
    if (!IsNeedSendRetentionEvents || isEnteredBackground) return;
    int day = std::max((DateTime::Now() - FirstLaunchTime()).Days(), 0);
    if (DayForCurrentDayReturnCount < day) {
        DayForCurrentDayReturnCount = day;
        CurrentDayReturnCount = 0;
    } else {
        day = DayForCurrentDayReturnCount;
    }
    int count = CurrentDayReturnCount;
    CurrentDayReturnCount = count + 1;
    if (count == 0 && AnalyticsKeys::UA::Contains(AnalyticsKeys::UA::RetentionDaysEventNumbers, day))
        AnalyticsStats().SendSimpleEvent("retention_" + std::to_string(day), AnalyticsType::AppsFlyer);
}

void CommonStatistics::SetServerInfoReceived(bool value) {
    bool isNew = value && !wasServerInfoReceived;
    wasServerInfoReceived = value;
    if (isNew) WasServerTimeReceived();
}

void CommonStatistics::SetCheatedTime(TimeSpan value) {
    cheatedTime = value;
    CurrentTimeState = value.TotalMinutes() > ToleratedMinutes ? TimeState::Cheated : TimeState::Normal;
    if (CurrentTimeState == TimeState::Cheated) AnalyticsStats().SetUserProperty(UserProperties::Cheater, "true");
}

Engine::Routine CommonStatistics::CheckServerTime() {
    wasServerInfoReceived = false;
    DateTime asked = DateTime::Now(); // the answer may be read much later, after a time in the background
    std::optional<DateTime> serverTime;
    if (std::string server = Modules::General::Deployment::GetSecureAddress("server.api", "The check of the clock");
        !server.empty()) {
        auto request = Engine::WebRequest::Get(server + "/v1/info/time?build=" + Engine::Application::Version);
        request.Start();
        float end = Engine::Time::UnscaledNow() + SecondsForAnswer;
        auto answer = Engine::Until([request, end] { return request.IsDone() || Engine::Time::UnscaledNow() > end; });
        co_await answer;
        try {
            if (!request.IsDone()) throw Engine::InputOutputError("The server doesn't answer.");
            if (!request.IsNetworkError())
                serverTime =
                    Modules::General::ReadServerTime(Modules::General::JsonConvert::Deserialize(request.Text()).Text());
        } catch (const Engine::Error&) {
            Engine::Log::Exception(std::current_exception(), "The check of the clock");
        }
        request.Abort();
    }
    if (serverTime)
        SetCheatedTime(asked - serverTime->ToLocal());
    else
        CurrentTimeState = TimeState::Undefined;
    SetServerInfoReceived(true); // whatever the answer: others wait for it
}

int CommonStatistics::HintsCount() {
    if (!didSetRemoteSettings) {
        hintsCount = GetInGameAbTestData()->startHints;
        didSetRemoteSettings = true;
    }
    return hintsCount;
}

void CommonStatistics::SetHintsCount(int value) {
    if (value == HintsCount()) return;
    hintsCount = value;
    OnHintsCountUpdated(value);
}

bool CommonStatistics::TryChangeHintsCount(const std::string& source, int change) {
    if (HintsCount() + change < 0) return false;
    if (change > 0) BoostersTracker::TrackGet(source, change);
    SetHintsCount(HintsCount() + change);
    if (change < 0) TrackBoosterUsed(source);
    return true;
}

void CommonStatistics::TrackBoosterUsed(std::string source) {
    if (source == "help_button" && !GameStats().IsBoosterTutorialCompleted) source = "tutorial";
    BoostersTracker::TrackUse(source);
}

void CommonStatistics::SetTotalHintsUsed(int value) {
    totalHintsUsed = value;
    AnalyticsStats().SetUserProperty(UserProperties::TotalBoosters, std::to_string(value));
}

void CommonStatistics::SetEcoMode(bool value) {
    isEcoMode = value;
    OnEcoModeChanged(value);
}

}
