#include "game/gallery/announcer/Announcers.h"

namespace Game {

DESCRIBED(AnnouncerInfo)
DESCRIBED(AnnouncersScriptable)

}
