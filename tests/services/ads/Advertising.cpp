#include "tests/services/ads/Advertising.h"

namespace Modules::Advertising {

DESCRIBED(NotedAnalytics)
DESCRIBED(PaperNetwork)

}
