#include "game/board/PolygonSettings.h"

namespace Game {

DESCRIBED(PolygonFadeSettings)
DESCRIBED(PolygonShadowSettings)

}
