#include "legacy/textures/brimSystem.h"

namespace Modules::Legacy::brimSystem {

static std::string platform = "2x";
const std::string& CurrentPlatform() { return platform; }
void SetCurrentPlatform(std::string name) { platform = std::move(name); }

}
