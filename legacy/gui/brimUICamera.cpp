#include "legacy/gui/brimUICamera.h"

namespace Modules::Legacy {

DESCRIBED(brimUICamera)

}
