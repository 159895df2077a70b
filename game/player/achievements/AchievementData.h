#pragma once

#include <memory>

#include "engine/core/DateTime.h"
#include "game/player/achievements/Achievements.h"

namespace Game {

// How far the player is with one achievement, as the store keeps it.
struct AchievementSerializableData {
    bool isFirstStateComplete = false, isFullyCompleted = false;
    int progress = 0, currentState = 0; // steps, and stages that are done
    Engine::DateTime startTime, completeDate;
    bool wasPopupShown = false, wasShownInGallery = false;
    DESCRIBE(AchievementSerializableData, (), isFirstStateComplete, isFullyCompleted, progress, currentState, startTime,
        completeDate, wasPopupShown, wasShownInGallery)
};

// An achievement with the player's progress. Every change is saved at once.
class AchievementData {
public:
    static std::shared_ptr<AchievementData> Load(const Achievement& achievement);

    const Achievement& CachedAchievement() const { return *achievement; }
    int CurrentProgress() const { return record->progress; }
    void SetCurrentProgress(int value);
    int CurrentState() const { return record->currentState; }
    bool IsFirstStateComplete() const { return record->isFirstStateComplete; }
    bool IsFullyCompleted() const { return record->isFullyCompleted; }
    Engine::DateTime StartTime() const { return record->startTime; }
    Engine::DateTime CompleteDate() const { return record->completeDate; }
    bool WasPopupShown() const { return record->wasPopupShown; }
    void SetWasPopupShown(bool value) {
        record->wasPopupShown = value;
        Save();
    }
    bool WasShownInGallery() const { return record->wasShownInGallery; }
    void SetWasShownInGallery(bool value);
    // For the game's makers: two stages are reached, and the gallery has yet to celebrate them.
    void PretendUnlock();
    // The achievement wants its steps within a time, and the next one comes too late.
    bool TimeHasPassed() const;
    void Save() const;

private:
    void CheckStage();
    const Achievement* achievement = nullptr;
    std::shared_ptr<AchievementSerializableData> record;
};

}
