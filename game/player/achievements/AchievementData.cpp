#include "game/player/achievements/AchievementData.h"

#include "game/player/StorageManager.h"
#include "game/player/statistics/AnalyticsStatistics.h"

namespace Game {

using Engine::DateTime;
using GameFramework::Core::StorageManager;

DESCRIBED(AchievementSerializableData)

std::shared_ptr<AchievementData> AchievementData::Load(const Achievement& achievement) {
    auto data = std::make_shared<AchievementData>();
    data->achievement = &achievement;
    data->record =
        StorageManager::Instance().LoadValue<AchievementSerializableData>(StorageManager::HashOf(achievement.id));
    if (!data->record) data->record = std::make_shared<AchievementSerializableData>();
    return data;
}

void AchievementData::Save() const {
    auto& storage = StorageManager::Instance();
    storage.AddValue(record, StorageManager::HashOf(achievement->id));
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
    return achievement->targetTime > 0 && (DateTime::Now() - record->startTime).TotalHours() > achievement->targetTime;
}

void AchievementData::SetCurrentProgress(int value) {
    record->progress = value;
    // The next day has to come within the limit after this one.
    if (value == 0 || achievement->category == AchievementCategory::Daily) record->startTime = DateTime::Now();
    CheckStage();
    Save();
}

// A step completes one stage at most, even when it would suffice for more.
void AchievementData::CheckStage() {
    int stages = static_cast<int>(achievement->achievementStates.size());
    if (record->currentState >= stages ||
        record->progress < achievement->GetTargetProgressForState(record->currentState))
        return;
    record->currentState++;
    record->startTime = record->completeDate = DateTime::Now();
    if (record->currentState >= stages) {
        record->isFullyCompleted = true;
        record->progress = achievement->GetTargetProgressForState(stages - 1);
    }
    record->isFirstStateComplete = true;
    record->wasPopupShown = record->wasShownInGallery = false;
    AnalyticsStats().Track("achievements_get",
        {{"achievement_id", achievement->id}, {"state_id", record->currentState},
            {"finished", record->isFullyCompleted ? "yes" : "no"}});
}

}
