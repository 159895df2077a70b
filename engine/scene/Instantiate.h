#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

// A deep copy of an object with its described values; references inside it point into the copy. Its components wake
// inside this call when the copy is active.
Ref<SceneObject> Instantiate(const SceneObject& original, Ref<SceneObject> parent = {});

// The same from one of its components: answers the matching component of the copy.
Component* InstantiateWith(const Component& original, Ref<SceneObject> parent);
template <class T>
requires std::is_base_of_v<Component, T> Ref<T> Instantiate(const T& original, Ref<SceneObject> parent = {}) {
    return static_cast<T*>(InstantiateWith(original, parent));
}

// Starts the tree of a template: an object that lies outside the scene and never runs.
Ref<SceneObject> CreateTemplate(std::string name, Ref<SceneObject> parent = {});

}
