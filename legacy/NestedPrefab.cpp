#include "legacy/NestedPrefab.h"

#include "engine/core/Guid.h"

namespace Modules::Legacy {

DESCRIBED(NestedPrefab)

void NestedPrefab::GenerateNewGUID() { prefabGuid = Guid::New().ToText(); }

}
