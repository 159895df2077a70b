#pragma once

#include "engine/scene/Scene.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// The scene's own T, even if it hasn't woken yet. One is made when there is none, also after an earlier scene has taken
// its own one with it.
template <class T> Ref<T> FindOrMake() {
    if (auto awake = T::InstanceIfExist()) return awake;
    if (auto asleep = Scene::FindAll<T>(); !asleep.empty()) return asleep.front();
    return SceneObject::Create(TypeOf<T>().Name(), General::AutoSingletonsRoot())->template AddComponent<T>();
}

}
