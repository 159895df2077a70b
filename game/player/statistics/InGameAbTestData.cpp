#include "game/player/statistics/InGameAbTestData.h"

namespace Game {

DESCRIBED(InGameAbTestData)

}
