#include "game/gallery/news/AvailabilityChecker.h"

#include "game/player/statistics/StatsManager.h"

namespace Game {

DESCRIBED(AvailabilityCheckerBase)
DESCRIBED(AvailabilityCheckerRateUs)

bool AvailabilityCheckerRateUs::IsAvailable() const { return GameStats().CanBeRated() && !GameStats().WasGameRated; }

}
