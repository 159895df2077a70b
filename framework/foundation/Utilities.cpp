#include "framework/foundation/Utilities.h"

#include "engine/core/Time.h"

namespace Halvex {

DESCRIBED(BehaviourWrapper)

void PrefabHelper::AppendTo(SceneObject& parent, SceneObject& object, bool setLayer) {
    object.SetParent(&parent);
    if (setLayer) object.SetLayer(parent.Layer());
    object.GetTransform().SetLocalScale(1);
    object.GetTransform().SetLocalPosition({0, 0, 0});
}

Engine::Ref<Engine::SceneObject> PrefabHelper::Instantiate(
    Ref<SceneObject> prefab, SceneObject& parent, bool setLayer) {
    if (!prefab) return {};
    auto object = Engine::Instantiate(*prefab);
    AppendTo(parent, *object, setLayer);
    return object;
}

void RoutineHelper::ExecuteRoutineSynchronously(Engine::Routine routine) {
    while (routine.MoveNext()) {}
}

Engine::Routine RoutineHelper::RoutineWithTimeThreshold(Engine::Routine routine, float seconds) {
    float start = Engine::Time::Realtime();
    while (routine.MoveNext()) {
        if (Engine::Time::Realtime() - start < seconds) continue;
        co_await Engine::NextFrame();
        start = Engine::Time::Realtime();
    }
}

}
