#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/graphics/Texture.h"

namespace Game {

// What the player is rewarded for. Numbers are stored and must not change.
enum class AchievementCategory {
    None = 0,
    Polygon = 1,
    Artwork = 2,
    ArtworkDaily = 3,
    ArtworkOfDay = 4,
    InEachGallery = 5,
    Daily = 6,
    Share = 7,
    Booster = 8
};
DESCRIBE_ENUM(
    AchievementCategory, None, Polygon, Artwork, ArtworkDaily, ArtworkOfDay, InEachGallery, Daily, Share, Booster)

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

private:
    DESCRIBE(Achievement, (), skeletonDataAsset, symbol, id, name, category, achievementStates, targetTime)
};

class Achievements : public Engine::Asset {
public:
    const std::vector<Achievement>& GetAllAchievements() const { return achievements; }

private:
    std::vector<Achievement> achievements;
    DESCRIBE(Achievements, Engine::Asset, achievements)
};

}
