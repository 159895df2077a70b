#include "framework/general/abstraction/Advertising.h"

namespace Modules::General::Abstraction {

DESCRIBED(AbTestRvSettings)
DESCRIBED(IAdvertisingAbTestData)
DESCRIBED(ICrossPromoAdvertisingAbTestData)

}
