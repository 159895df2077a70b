#include "game/gallery/news/AvailabilityChecker.h"

#include "game/gallery/news/News.h"
#include "game/player/RateUs.h"
#include "game/player/statistics/GameStatistics.h"

namespace Game {

DESCRIBED(AvailabilityCheckerBase)
DESCRIBED(AvailabilityCheckerRateUs)
DESCRIBED(AvailabilityCheckerEditorArtwork)

bool AvailabilityCheckerRateUs::IsAvailable() const { return RateUs::CanRate() && !GameStats().WasGameRated; }

bool AvailabilityCheckerEditorArtwork::IsAvailable() const {
    auto picture = ButtonActionEditorArtwork().Picture();
    auto state = picture ? picture->GetValue<SerializedStateData>() : nullptr;
    return !state || !state->isCompleted;
}

}
