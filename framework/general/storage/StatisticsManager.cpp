#include "framework/general/storage/StatisticsManager.h"
