#include "game/play/PlaySettings.h"

namespace Game {

DESCRIBED(GameplayElementsShowSettings)
DESCRIBED(PolygonScrollSettings)
DESCRIBED(PolygonsScrollBlickSettings)

}
