#include "game/play/pieces/BoosterHelperSettings.h"

namespace Game {

DESCRIBED(BoosterHelpStateInfo)
DESCRIBED(BoosterHelperSettings)

}
