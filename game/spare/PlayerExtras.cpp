#include "game/spare/PlayerExtras.h"

#include "framework/general/start/Services.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "services/analytics/ZkAppsFlyerManager.h"

namespace Game {

DESCRIBED(UserGroupInfo)
DESCRIBED(UserGroupsSettings)

namespace PlayerExtras {

static Engine::TimeSpan SinceFirstLaunch() { return Engine::DateTime::Now() - CommonStats().FirstLaunchTime(); }
double HoursSinceFirstLaunch() { return SinceFirstLaunch().TotalHours(); }
double DaysSinceFirstLaunch() { return SinceFirstLaunch().TotalDays(); }

void ApplyProgress(std::string achievementId) {
    std::erase(achievementId, ' ');
    for (const auto& data : AchievementsManager::Instance()->AchievementDatas())
        if (data->CachedAchievement().id == achievementId && !data->IsFullyCompleted())
            return data->SetCurrentProgress(data->CurrentProgress() + 1);
}

void SendAppsflyerEvent(const std::string& eventName, const std::map<std::string, std::string>& parameters) {
    auto processor = Modules::General::Services::AnalyticsProcessor();
    if (eventName.empty() || !AnalyticsStatistics::IsEventsSendAvailable() || !processor) return;
    if (auto service = processor->GetService<Modules::Analytics::AppsFlyerAnalyticsServiceImplementor>())
        service->SendEvent(eventName, parameters);
}

}

}
