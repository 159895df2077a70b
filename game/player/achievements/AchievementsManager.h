#pragma once

#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/player/achievements/AchievementData.h"

namespace Game {

// Counts what the player does towards his achievements.
class AchievementsManager : public Modules::General::SingletonBehaviour<AchievementsManager> {
public:
    // Reads how far the player is; called once, when the application has started.
    void Initialize();
    // One step for every achievement of the category.
    void ApplyProgress(AchievementCategory category);
    // The same for what is counted elsewhere: as many steps as are missing to a count. It never falls.
    void RaiseProgress(AchievementCategory category, int count);
    void RaiseProgress(const std::string& id, int count);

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
