#include "services/analytics/CommonEvents.h"

#include <mutex>

#include "engine/core/DateTime.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/core/Type.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "platform/device/ZkApplicationStateRegister.h"

namespace Modules::Analytics::CommonEvents {

using Engine::NameOf;
using std::string, std::to_string;

namespace {

std::mutex sessionLock;
string sessionId;

void Send(const string& name, EventParameters parameters) {
    {
        std::lock_guard guard(sessionLock);
        parameters["session_id"] = sessionId;
    }
    if (auto analytics = General::Services::AnalyticsManager()) analytics->SendEvent(name, parameters);
}

void SendOfLevel(
    const string& name, EventParameters parameters, const string& levelId, const EventParameters& optional = {}) {
    if (!levelId.empty()) parameters["level_id"] = levelId;
    parameters.insert(optional.begin(), optional.end());
    Send(name, std::move(parameters));
}

}

void SendAdRequest(const string& service, const string& module, const string& id) {
    Send(service + "_" + module + "_request", {{"unit_id", id}});
}

void SendAdRespond(const string& service, const string& module, int delay, const string& result, const string& error,
    const string& id) {
    Send(service + "_" + module + "_answer",
        {{"delay", to_string(delay)}, {"unit_id", id}, {"status", result}, {"error_description", error}});
}

void SendImpressionData(const string& service, const string& json, const string& id, float revenue) {
    Send("af_" + service + "_ilrd_revenue",
        {{"unit_id", id}, {"af_revenue", Engine::Text::FixedExactly(revenue)}, {"impression_json_data", json}});
}

void SendAdShow(const string& service, const string& module, const string& result, int delay, const string& error,
    const string& id, const string& placement) {
    Send(service + "_" + module + "_show",
        {{"delay", to_string(delay)}, {"placement", placement}, {"unit_id", id}, {"status", result},
            {"error_description", error}});
}

void SendAdClick(const string& service, const string& module, const string& id, const string& placement) {
    Send(service + "_" + module + "_click", {{"placement", placement}, {"unit_id", id}});
}

void SendAdExpire(const string& service, const string& module, int delay, const string& id) {
    Send(service + "_" + module + "_expire", {{"unit_id", id}, {"delay", to_string(delay)}});
}

void SendAdAvailabilityCheck(const string& service, const string& module, bool isAvailable, const string& placement) {
    Send(service + "_" + module + "_availability_check",
        {{"ad_availability_status", isAvailable ? "True" : "False"}, {"placement", placement}});
}

void SendSessionStart() {
    double milliseconds = static_cast<double>(Engine::DateTime::Now().Ticks()) / Engine::TimeSpan::TicksPerMillisecond;
    {
        std::lock_guard guard(sessionLock);
        sessionId = Engine::Text::FixedExactly(milliseconds);
    }
    Send("session_start", {});
}

void SendSessionFinish(int seconds) { Send("session_finish", {{"time", to_string(seconds)}}); }

void SendLevelStart(int level, const string& levelId, const EventParameters& optional) {
    SendOfLevel("level_start", {{"level_number", to_string(level)}}, levelId, optional);
}

void SendLevelFinish(
    int level, int seconds, LevelResult result, const string& levelId, const EventParameters& optional) {
    SendOfLevel("level_finish",
        {{"level_number", to_string(level)}, {"time", to_string(seconds)}, {"status", NameOf(result)}}, levelId,
        optional);
}

void SendSubLevelStart(int level, int subLevel, const string& levelId) {
    SendOfLevel(
        "sublevel_start", {{"sublevel_number", to_string(subLevel)}, {"level_number", to_string(level)}}, levelId);
}

void SendSubLevelFinish(int level, int subLevel, int seconds, LevelResult result, const string& levelId) {
    SendOfLevel("sublevel_finish",
        {{"sublevel_number", to_string(subLevel)}, {"time", to_string(seconds)}, {"status", NameOf(result)},
            {"level_number", to_string(level)}},
        levelId);
}

void SendUnlockContent(int level, UnlockType unlockType, const string& category, const string& name) {
    Send("unlock_content",
        {{"level_number", to_string(level)}, {"unlock_type", NameOf(unlockType)}, {"category", category},
            {"name", name}});
}

}

namespace Modules::Analytics::CommonGameAnalyticsTracker {

using Engine::DateTime;
namespace Preferences = General::CustomPreferences;

static constexpr const char* FirstLaunchKey = "first_launch";
static constexpr int FirstDayRetentionHoursOffset = 4;

// How many days ago the first launch was, for the days that are reported; -1 on all others. A player who began late in
// the evening and goes on after midnight hasn't come back yet: some hours must have passed.
static int CurrentRetentionDay() {
    DateTime firstLaunch = Preferences::GetDateTime(FirstLaunchKey), now = DateTime::Now();
    if (firstLaunch == DateTime::Minimum() || (now - firstLaunch).TotalHours() < FirstDayRetentionHoursOffset)
        return -1;
    int day = (now - firstLaunch.Date()).Days();
    return day == 1 || day == 2 ? day : -1;
}

static void TrySendRetentionEvent() {
    int day = CurrentRetentionDay();
    std::string name = "retention_" + std::to_string(day);
    if (day != -1 && !Preferences::GetBool(name)) {
        if (auto analytics = General::Services::AnalyticsManager()) analytics->SendEvent(name);
        Preferences::SetBool(name, true);
    } else if (Preferences::GetDateTime(FirstLaunchKey) == DateTime::Minimum()) {
        Preferences::SetDateTime(FirstLaunchKey, DateTime::Now(), true);
    }
}

static void SendSession(bool isEntered) {
    static std::atomic<float> sessionStartTimeInSeconds = 0;
    if (isEntered) {
        CommonEvents::SendSessionFinish(static_cast<int>(Engine::Time::Realtime() - sessionStartTimeInSeconds));
    } else {
        sessionStartTimeInSeconds = Engine::Time::Realtime();
        CommonEvents::SendSessionStart();
    }
}

void Initialize() {
    TrySendRetentionEvent();
    CommonEvents::SendSessionStart();
    General::ZkApplicationStateRegister::OnApplicationEnteredBackground += &SendSession;
}

}
