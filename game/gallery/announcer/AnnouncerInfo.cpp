#include "game/gallery/announcer/AnnouncerInfo.h"

namespace Game {

DESCRIBED(AnnouncerInfo)
DESCRIBED(AnnouncersScriptable)

}
