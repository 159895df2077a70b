#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

// Makes live objects from templates.
namespace Game::ObjectCreator {

using Engine::Ref;
using Engine::SceneObject;

// A copy below the anchor, from the template's pool when asked for; empty when that pool has none to give. A reset
// object sits in the middle of its anchor, in its own size.
Ref<SceneObject> CreateObject(Ref<SceneObject> prefab, Ref<SceneObject> anchor, bool shouldUsePool, bool shouldReset);

template <class T> Ref<T> CreateObject(
    Ref<SceneObject> prefab, Ref<SceneObject> anchor, bool shouldUsePool = false, bool shouldReset = true) {
    auto object = CreateObject(prefab, anchor, shouldUsePool, shouldReset);
    return object ? object->GetComponent<T>() : Ref<T>();
}

// A copy of an asset for whoever wants to change it.
template <class T> Ref<T> Create(const T& original) { return Engine::Duplicate(original); }

}
