#include "game/gallery/tags/CategoriesSwitchSettings.h"

namespace Game {

DESCRIBED(CategoriesSwitchSettings)

}
