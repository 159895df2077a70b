#pragma once

#include "engine/scene/Scene.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// The scene's own T, also while it has yet to wake or has woken beside that of the scene before. Empty when there is
// none.
template <class T> Ref<T> ManagerOf() {
    if (auto known = T::InstanceIfExist()) return known;
    auto found = Scene::FindAll<T>();
    return found.empty() ? Ref<T>() : found.front();
}

}
