#include "services/analytics/CommonGameAnalyticsTracker.h"

#include "engine/core/Time.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "platform/device/ZkApplicationStateRegister.h"
#include "services/analytics/CommonEvents.h"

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
