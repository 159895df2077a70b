#include "game/player/achievements/AchievementsManager.h"

#include <algorithm>

namespace Game {

using Engine::DateTime;

DESCRIBED(AchievementsManager)

void AchievementsManager::Initialize() {
    achievementDatas.clear();
    if (!achievements) return;
    for (const auto& achievement : achievements->GetAllAchievements()) {
        auto data = AchievementData::Load(achievement);
        achievementDatas.push_back(data);
        if (data->TimeHasPassed() && !data->IsFullyCompleted()) data->SetCurrentProgress(0);
    }
}

void AchievementsManager::ApplyProgress(AchievementCategory category) {
    for (const auto& data : achievementDatas) {
        if (data->CachedAchievement().category != category || data->IsFullyCompleted()) continue;
        if (data->TimeHasPassed()) data->SetCurrentProgress(0); // the game may have been open all the time
        // A game that was killed as it started may have counted the day, but not noted it in the preferences.
        if (category == AchievementCategory::Daily && data->CurrentProgress() > 0 &&
            data->StartTime().Date() == DateTime::Today())
            continue;
        data->SetCurrentProgress(data->CurrentProgress() + 1);
    }
}

static void Raise(AchievementData& data, int count) {
    while (!data.IsFullyCompleted() && data.CurrentProgress() < count)
        data.SetCurrentProgress(data.CurrentProgress() + 1);
}

void AchievementsManager::RaiseProgress(AchievementCategory category, int count) {
    for (const auto& data : achievementDatas)
        if (data->CachedAchievement().category == category) Raise(*data, count);
}

void AchievementsManager::RaiseProgress(const std::string& id, int count) {
    for (const auto& data : achievementDatas)
        if (data->CachedAchievement().id == id) Raise(*data, count);
}

template <class Match> static int Count(const std::vector<std::shared_ptr<AchievementData>>& list, Match match) {
    return static_cast<int>(std::count_if(list.begin(), list.end(), match));
}

bool AchievementsManager::HasUnshowedAchievemnts() const {
    return Count(achievementDatas,
               [](const auto& data) { return data->IsFirstStateComplete() && !data->WasShownInGallery(); }) > 0;
}
int AchievementsManager::GetCompletedAchievementsCount() const {
    return Count(achievementDatas, [](const auto& data) { return data->IsFullyCompleted(); });
}
int AchievementsManager::GetStartedUncompletedAchievementsCount() const {
    return Count(
        achievementDatas, [](const auto& data) { return data->IsFirstStateComplete() && !data->IsFullyCompleted(); });
}

}
