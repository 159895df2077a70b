#include "game/play/pieces/PieceMotionSettings.h"

#include "engine/core/Random.h"

namespace Game {

DESCRIBED(PolygonCheckInsertionSettings)
DESCRIBED(PolygonPlaceEffectSettings)
DESCRIBED(ReleasePolygonSettings)

// Callers divide by the answer, so it is never 0.
int PolygonPlaceEffectSettings::GlarePeriod() const {
    return std::max(Engine::Random::Range(glareMinCorner, glareMaxCorner), 1);
}

}
