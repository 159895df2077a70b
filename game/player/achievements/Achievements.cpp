#include "game/player/achievements/Achievements.h"

namespace Game {

DESCRIBED(AchievementState)
DESCRIBED(Achievement)
DESCRIBED(Achievements)

}
