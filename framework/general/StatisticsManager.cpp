#include "framework/general/StatisticsManager.h"
