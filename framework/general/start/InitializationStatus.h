#pragma once

#include "engine/core/Type.h"

namespace Modules::General {

// What a service reports when it has started.
enum class InitializationStatus { None, Success, Failed, Warning };
DESCRIBE_ENUM(InitializationStatus, None, Success, Failed, Warning)

std::string ToText(InitializationStatus status);

}
