#pragma once

#include <memory>

#include "engine/assets/Resources.h"
#include "engine/core/Callback.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Component.h"

namespace Modules::General {

// Runs the routines of everybody who has no component to run them on. Its object outlives scene loads.
class AsyncOperationBehaviour : public Engine::Component {
    DESCRIBE(AsyncOperationBehaviour, Engine::Component)
};

// Waits for work that ends on its own, looking once a frame, then calls back. Work that is done already calls back
// inside the call, which answers an empty handle then. There is no time limit.
namespace AsyncOperationExtension {

// Runs a routine one step a frame, whatever it waits for. When it throws, the log says so, and nobody is called back.
Engine::RoutineHandle StartRoutine(Engine::Routine iterator, Engine::Action onFinished = {});
Engine::RoutineHandle StartRoutine(
    std::shared_ptr<Engine::Resources::AsyncLoad> operation, Engine::Action onFinished = {});
Engine::RoutineHandle StartRoutine(Engine::WebRequest request, Engine::Action onFinished = {});
// Ends a routine that was started here; any other stays.
void StopRoutine(Engine::RoutineHandle routine);

}

}
