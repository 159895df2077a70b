#include "services/ads/manager/AdvertisingManagerSettings.h"

namespace Modules::Advertising {

DESCRIBED(AdvertisingManagerSettings)
DESCRIBED(DefaultAdvertisingTestData)

}
