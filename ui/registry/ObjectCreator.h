#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

// Makes live objects from templates.
namespace Game::ObjectCreator {

using Engine::Ref;
using Engine::SceneObject;

// A copy in the middle of the anchor, in its own size.
Ref<SceneObject> CreateObject(Ref<SceneObject> prefab, Ref<SceneObject> anchor);
// The same from the template's pool; empty when that has none to give.
Ref<SceneObject> TakeFromPool(Ref<SceneObject> prefab, Ref<SceneObject> anchor);
// A copy that stays where its template has it.
Ref<SceneObject> CreateInPlace(Ref<SceneObject> prefab, Ref<SceneObject> anchor);

// The same three for whoever wants a component of the new object.
template <class T> Ref<T> CreateObject(Ref<SceneObject> prefab, Ref<SceneObject> anchor) {
    return CreateObject(prefab, anchor)->template GetComponent<T>();
}
template <class T> Ref<T> TakeFromPool(Ref<SceneObject> prefab, Ref<SceneObject> anchor) {
    auto object = TakeFromPool(prefab, anchor);
    return object ? object->template GetComponent<T>() : Ref<T>();
}
template <class T> Ref<T> CreateInPlace(Ref<SceneObject> prefab, Ref<SceneObject> anchor) {
    return CreateInPlace(prefab, anchor)->template GetComponent<T>();
}

// A copy of an asset for whoever wants to change it.
template <class T> Ref<T> Create(const T& original) { return Engine::Duplicate(original); }

}
