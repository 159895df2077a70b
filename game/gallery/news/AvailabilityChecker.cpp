#include "game/gallery/news/AvailabilityChecker.h"

#include "game/player/RateUs.h"
#include "game/player/statistics/StatsManager.h"

namespace Game {

DESCRIBED(AvailabilityCheckerBase)
DESCRIBED(AvailabilityCheckerRateUs)

bool AvailabilityCheckerRateUs::IsAvailable() const { return RateUs::CanRate() && !GameStats().WasGameRated; }

}
