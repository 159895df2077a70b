#include "ui/scroll/ScrollSettings.h"

namespace Game {

DESCRIBED(ScrollSettings)

}
