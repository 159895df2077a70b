#include "framework/general/abstraction/GooglePlayGameServices.h"

namespace Modules::General::Abstraction::GooglePlayGameServices {

DESCRIBED(NativeAchievement)
DESCRIBED(NativeScore)
DESCRIBED(NativeUserProfile)

}
