#pragma once

#include "tools/sounds/Wave.h"

namespace Sounds {

Wave Background();
Wave Booster();

}
