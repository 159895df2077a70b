#include "framework/general/storage/StatisticsManager.h"

namespace Modules::General {

DESCRIBED(StatisticsManager)

}
