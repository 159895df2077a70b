#pragma once

#include "engine/core/Event.h"
#include "engine/core/Type.h"

namespace Modules::General {

// What a service reports when it has started.
ENUMERATION(InitializationStatus, None, Success, Failed, Warning)

std::string ToText(InitializationStatus status);

namespace Abstraction {

// Tells when a manager with many providers has started them all.
class IInitializationResultNotifier : public Engine::EventOwner<IInitializationResultNotifier> {
public:
    Engine::EventOf<IInitializationResultNotifier, InitializationStatus> OnInitialized;
};

}

}
