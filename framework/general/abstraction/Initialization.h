#pragma once

#include "engine/core/Event.h"
#include "framework/general/start/InitializationStatus.h"

namespace Modules::General::Abstraction {

// Tells when a manager with many providers has started them all.
class IInitializationResultNotifier : public Engine::EventOwner<IInitializationResultNotifier> {
public:
    virtual ~IInitializationResultNotifier() = default;
    Engine::EventOf<IInitializationResultNotifier, InitializationStatus> OnInitialized;
};

}
