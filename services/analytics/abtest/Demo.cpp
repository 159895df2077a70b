#include "services/analytics/abtest/Demo.h"

namespace Modules::AbTest::Demo {

DESCRIBED(GameTestData)

}
