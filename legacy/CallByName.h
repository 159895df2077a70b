#pragma once

#include <string>
#include <vector>

#include "legacy/Legacy.h"

namespace Modules::Legacy {

// What the object's components do under this name; a class says so with Type::AddMethod in its DescribeAttributes.
// None, with a line in the log, when nobody knows the name.
std::vector<Action> MethodsByName(const SceneObject& object, const std::string& name);

}
