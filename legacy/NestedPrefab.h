#pragma once

#include <string>

#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Gives a template a name that stays when it is moved.
class NestedPrefab : public Component {
public:
    const std::string& PrefabGuid() const { return prefabGuid; }
    void GenerateNewGUID();

private:
    std::string prefabGuid;
    DESCRIBE(NestedPrefab, Component, prefabGuid)
};

}
