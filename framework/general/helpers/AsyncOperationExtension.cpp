#include "framework/general/helpers/AsyncOperationExtension.h"

#include "engine/scene/SceneObject.h"

namespace Modules::General {

using Engine::Routine;
using Engine::RoutineHandle;

DESCRIBED(AsyncOperationBehaviour)

static Engine::Ref<AsyncOperationBehaviour> asyncOperationBehaviour;

static AsyncOperationBehaviour& Runner() {
    if (!asyncOperationBehaviour) {
        auto object = Engine::SceneObject::Create("AsyncOperationExtensionRoutine");
        object->SetSurvivesLoads(true);
        asyncOperationBehaviour = object->AddComponent<AsyncOperationBehaviour>();
    }
    return *asyncOperationBehaviour;
}

static Routine StepToEnd(Routine iterator, Engine::Action onFinished) {
    while (iterator.MoveNext()) co_await Engine::NextFrame();
    if (onFinished) onFinished();
}

template <class Work> static Routine WaitFor(Work isDone, Engine::Action onFinished) {
    while (!isDone()) co_await Engine::NextFrame();
    if (onFinished) onFinished();
}

RoutineHandle AsyncOperationExtension::StartRoutine(Routine iterator, Engine::Action onFinished) {
    return Runner().StartRoutine(StepToEnd(std::move(iterator), std::move(onFinished)));
}
RoutineHandle AsyncOperationExtension::StartRoutine(
    std::shared_ptr<Engine::Resources::AsyncLoad> operation, Engine::Action onFinished) {
    return Runner().StartRoutine(WaitFor([operation] { return operation->isDone; }, std::move(onFinished)));
}
RoutineHandle AsyncOperationExtension::StartRoutine(Engine::WebRequest request, Engine::Action onFinished) {
    return Runner().StartRoutine(WaitFor([request] { return request.IsDone(); }, std::move(onFinished)));
}

void AsyncOperationExtension::StopRoutine(RoutineHandle routine) {
    if (routine && asyncOperationBehaviour) asyncOperationBehaviour->StopRoutine(routine);
}

}
