#include "services/ads/crosspromo/CrossPromoAbTestData.h"

namespace CrossPromo {

DESCRIBED(CrossPromoTextData)
DESCRIBED(InGamePlacementData)
DESCRIBED(CrossPromoAbTestData)

}
