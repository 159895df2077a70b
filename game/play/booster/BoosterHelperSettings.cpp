#include "game/play/booster/BoosterHelperSettings.h"

namespace Game {

DESCRIBED(BoosterHelpStateInfo)
DESCRIBED(BoosterHelperSettings)

}
