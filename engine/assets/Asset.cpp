/*
 * Gives the DESCRIBE inside the Asset class its DESCRIBED counterpart.
 */
#include "engine/assets/Asset.h"

namespace Engine {

DESCRIBED(Asset)

}
