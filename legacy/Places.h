#pragma once

#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Leads from one object's places to another's. What both lie in may be squeezed to nothing, as a popup is before it
// grows; anything else counts as if it had its full size then.
Matrix Between(const Transform& from, const Transform& to);

}
