#include "services/ads/crosspromo/CrossPromoAbTestData.h"

namespace CrossPromo {

DESCRIBED(CrossPromoTextData)
DESCRIBED(CrossPromoNameData)
DESCRIBED(InGamePlacementData)
DESCRIBED(CrossPromoAbTestData)

}
