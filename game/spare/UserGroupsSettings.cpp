#include "game/spare/UserGroupsSettings.h"

namespace Game {

DESCRIBED(UserGroupInfo)
DESCRIBED(UserGroupsSettings)

}
