#include "engine/graphics/Sprite.h"

namespace Engine {

DESCRIBED(Sprite)

}
