#include "game/player/achievements/Achievements.h"

#include <algorithm>

namespace Game {

DESCRIBED(AchievementState)
DESCRIBED(Achievement)
DESCRIBED(Achievements)

const AchievementState& Achievement::GetAchievementsStateInfo(int index) const {
    static const AchievementState none;
    if (achievementStates.empty()) return none;
    return achievementStates[std::clamp(index, 0, static_cast<int>(achievementStates.size()) - 1)];
}

}
