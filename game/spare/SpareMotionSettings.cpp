#include "game/spare/SpareMotionSettings.h"

#include "game/player/StorageManager.h"

namespace Game {

DESCRIBED(PolygonBlinkInfo)
DESCRIBED(PolygonsFadeSettings)
DESCRIBED(PolygonsFailedSettings)
DESCRIBED(PolygonsReceiveSettings)
DESCRIBED(PolygonsTakeSettings)
DESCRIBED(HintPuzzleScaleSettings)
DESCRIBED(IdleSettings)
DESCRIBED(PolygonsPlacedSettings)

Engine::Vector2 PolygonsPlacedSettings::InsertPolygonRadius() const {
    return Engine::Vector2(static_cast<float>(
        GameFramework::Core::StorageManager::Instance().LoadValue<int>(insertPolygonRadiusRemoteId)));
}

}
