#pragma once

#include <memory>

#include "engine/animation/Skeleton.h"
#include "engine/core/DateTime.h"
#include "engine/graphics/Texture.h"
#include "framework/general/helpers/SingletonBehaviour.h"

namespace Game {

// What the player is rewarded for. Numbers are stored and must not change.
ENUMERATION(AchievementCategory, None = 0, Polygon = 1, Artwork = 2, ArtworkDaily = 3, ArtworkOfDay = 4,
    InEachGallery = 5, Daily = 6, Share = 7, Booster = 8)

// One stage: how much is to be done in all, and what the badge wears afterwards.
struct AchievementState {
    Engine::Ref<Engine::SkeletonData> skeletonDataAsset; // may be named; every stage wears the achievement's own badge
    int targetProgress = 0;
    std::string description, animationSkinName;
    DESCRIBE(AchievementState, (), skeletonDataAsset, targetProgress, description, animationSkinName)
};

class Achievement {
public:
    Engine::Ref<Engine::SkeletonData> skeletonDataAsset; // the badge
    Engine::Ref<Engine::Texture> symbol;                 // on the badge, for what is rewarded
    std::string id, name;
    AchievementCategory category = AchievementCategory::None;
    std::vector<AchievementState> achievementStates;
    float targetTime = 0; // hours in which the next step has to come; 0 for no limit

    // Stages count from 0; what lies outside counts as the nearest one.
    const AchievementState& GetAchievementsStateInfo(int index) const;
    const std::string& GetDescriptionForState(int index) const { return GetAchievementsStateInfo(index).description; }
    int GetTargetProgressForState(int index) const { return GetAchievementsStateInfo(index).targetProgress; }
    // What the badge wears after so many stages.
    const std::string& GetSkinForState(int number) const {
        return GetAchievementsStateInfo(number - 1).animationSkinName;
    }
    DESCRIBE(Achievement, (), skeletonDataAsset, symbol, id, name, category, achievementStates, targetTime)
};

class Achievements : public Engine::Asset {
public:
    const std::vector<Achievement>& GetAllAchievements() const { return achievements; }

private:
    std::vector<Achievement> achievements;
    DESCRIBE(Achievements, Engine::Asset, achievements)
};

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

    const Achievement& CachedAchievement() const { return achievement; }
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
    Achievement achievement;
    std::shared_ptr<AchievementSerializableData> record;
};

// Counts what the player does towards his achievements.
class AchievementsManager : public Modules::General::SingletonBehaviour<AchievementsManager> {
public:
    // Reads how far the player is; called once, when the application has started.
    void Initialize();
    // One step for every achievement of the category.
    void ApplyProgress(AchievementCategory category);
    // The same for what is counted elsewhere: as many steps as are missing to a count. It never falls.
    void RaiseProgress(AchievementCategory category, int count);
    void RaiseProgress(std::string id, int count);

    const std::vector<std::shared_ptr<AchievementData>>& AchievementDatas() const { return achievementDatas; }
    bool HasUnshowedAchievemnts() const;
    int GetCompletedAchievementsCount() const;
    int GetStartedUncompletedAchievementsCount() const;

private:
    Engine::Ref<Achievements> achievements;
    std::vector<std::shared_ptr<AchievementData>> achievementDatas;
    DESCRIBE(AchievementsManager, SingletonBehaviour<AchievementsManager>, achievements)
};

}
