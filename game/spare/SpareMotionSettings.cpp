#include "game/spare/SpareMotionSettings.h"

#include "engine/core/Random.h"
#include "game/player/StorageManager.h"

namespace Game {

DESCRIBED(PolygonBlinkInfo)
DESCRIBED(PuzzleShakeSettings)
DESCRIBED(TriangleExpandSettings)
DESCRIBED(WavePeriodSettings)
DESCRIBED(PolygonsFadeSettings)
DESCRIBED(PolygonsFailedSettings)
DESCRIBED(PolygonsReceiveSettings)
DESCRIBED(PolygonsTakeSettings)
DESCRIBED(HintPuzzleScaleSettings)
DESCRIBED(IdleSettings)
DESCRIBED(PolygonsPlacedSettings)

int WavePeriodSettings::WavePeriod() const { return std::max(Engine::Random::Range(waveMinCorner, waveMaxCorner), 1); }

Engine::Vector2 PolygonsPlacedSettings::InsertPolygonRadius() const {
    return Engine::Vector2(static_cast<float>(
        GameFramework::Core::StorageManager::Instance().LoadValue<int>(insertPolygonRadiusRemoteId)));
}

}
