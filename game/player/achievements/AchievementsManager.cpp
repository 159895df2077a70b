#include "game/player/achievements/AchievementsManager.h"

#include <algorithm>

#include "game/player/StorageManager.h"
#include "game/player/statistics/AnalyticsStatistics.h"
#include "game/player/statistics/CommonStatistics.h"

namespace Game {

using Engine::DateTime;
using GameFramework::Core::StorageManager;

DESCRIBED(AchievementState)
DESCRIBED(Achievement)
DESCRIBED(Achievements)
DESCRIBED(AchievementSerializableData)
DESCRIBED(AchievementsManager)

void AchievementsManager::Initialize() {
    achievementDatas.clear();
    if (!achievements) return;
    for (const auto& achievement : achievements->GetAllAchievements()) {
        auto data = AchievementData::Load(achievement);
        achievementDatas.push_back(data);
        if (data->TimeHasPassed() && !data->IsFullyCompleted()) data->SetCurrentProgress(0);
    }
    RaiseProgress(AchievementCategory::Booster, CommonStats().TotalHintsUsed());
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

// From stage to stage, since a step completes one at most.
static void Raise(AchievementData& data, int count) {
    while (!data.IsFullyCompleted() && data.CurrentProgress() < count) {
        int target = data.CachedAchievement().GetTargetProgressForState(data.CurrentState());
        data.SetCurrentProgress(std::min(count, std::max(target, data.CurrentProgress() + 1)));
    }
}

void AchievementsManager::RaiseProgress(AchievementCategory category, int count) {
    for (const auto& data : achievementDatas)
        if (data->CachedAchievement().category == category) Raise(*data, count);
}

// Collections may have names of several words, ids have none.
void AchievementsManager::RaiseProgress(std::string id, int count) {
    std::erase(id, ' ');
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

std::shared_ptr<AchievementData> AchievementData::Load(const Achievement& achievement) {
    auto data = std::make_shared<AchievementData>();
    data->achievement = achievement;
    data->record =
        StorageManager::Instance().LoadValue<AchievementSerializableData>(StorageManager::HashOf(achievement.id));
    if (!data->record) data->record = std::make_shared<AchievementSerializableData>();
    auto& record = *data->record;
    // A stage has been added since the last one was reached. The player goes on from what he has, as if he had come
    // yesterday: nothing was counted in between.
    if (record.isFullyCompleted && record.currentState < std::ssize(achievement.achievementStates)) {
        record.isFullyCompleted = false;
        record.startTime = DateTime::Now().AddDays(-1);
    }
    return data;
}

void AchievementData::Save() const {
    auto& storage = StorageManager::Instance();
    storage.AddValue(record, StorageManager::HashOf(achievement.id));
    storage.SaveInBackground();
}

void AchievementData::SetWasShownInGallery(bool value) {
    if (std::exchange(record->wasShownInGallery, value) != value) Save();
}

void AchievementData::PretendUnlock() {
    record->currentState = 2;
    record->isFirstStateComplete = true;
    SetWasShownInGallery(false);
}

bool AchievementData::TimeHasPassed() const {
    return achievement.targetTime > 0 && (DateTime::Now() - record->startTime).TotalHours() > achievement.targetTime;
}

void AchievementData::SetCurrentProgress(int value) {
    record->progress = value;
    // The next day has to come within the limit after this one.
    if (value == 0 || achievement.category == AchievementCategory::Daily) record->startTime = DateTime::Now();
    CheckStage();
    Save();
}

// A step completes one stage at most, even when it would suffice for more.
void AchievementData::CheckStage() {
    int stages = static_cast<int>(achievement.achievementStates.size());
    if (record->currentState >= stages ||
        record->progress < achievement.GetTargetProgressForState(record->currentState))
        return;
    record->currentState++;
    record->startTime = record->completeDate = DateTime::Now();
    if (record->currentState >= stages) {
        record->isFullyCompleted = true;
        record->progress = achievement.GetTargetProgressForState(stages - 1);
    }
    record->isFirstStateComplete = true;
    record->wasPopupShown = record->wasShownInGallery = false;
    AnalyticsStats().Track("achievements_get",
        {{"achievement_id", achievement.id}, {"state_id", record->currentState},
            {"finished", record->isFullyCompleted ? "yes" : "no"}});
}

const AchievementState& Achievement::GetAchievementsStateInfo(int index) const {
    static const AchievementState none;
    if (achievementStates.empty()) return none;
    return achievementStates[std::clamp(index, 0, static_cast<int>(achievementStates.size()) - 1)];
}

}
