#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/Material.h"
#include "engine/scene/SceneObject.h"

namespace Modules::General {

// What is done with an object and everything below it, inactive objects included. A missing object is passed over.
namespace SceneObjectExtension {

using Object = Engine::Ref<Engine::SceneObject>;

template <class T> Engine::Ref<T> FindComponentInChildren(Object object) {
    return object ? object->GetComponentBelow<T>(true) : Engine::Ref<T>();
}
template <class T> Engine::Ref<T> FindComponentInParent(Object object) {
    return object ? object->GetComponentAbove<T>() : Engine::Ref<T>();
}

// Adds the first T of every object to the list.
template <class T> void FindComponentsInChildren(Object object, std::vector<Engine::Ref<T>>& components) {
    if (!object) return;
    if (auto own = object->GetComponent<T>()) components.push_back(own);
    for (Engine::SceneObject* child : object->Children()) FindComponentsInChildren<T>(child, components);
}

// The first T on the object or its active children.
template <class T> bool TryGetComponentInChildren(Object object, Engine::Ref<T>& component) {
    return static_cast<bool>(component = object->GetComponentBelow<T>());
}

// The first T above the object, on an active parent.
template <class T> Engine::Ref<T> GetComponentOnlyInParent(Object object) {
    for (auto* parent = object->Parent(); parent; parent = parent->Parent())
        if (parent->IsActiveInHierarchy())
            if (auto found = parent->GetComponent<T>()) return found;
    return {};
}

// Fills an empty reference with the object's T, which is added when there is none.
template <class T> Engine::Ref<T> GetRequiredComponent(Object object, Engine::Ref<T>& reference) {
    if (!reference) reference = object->NeedComponent<T>();
    return reference;
}

void SetLayerRecursively(Object object, int layer);
void SetSortingLayerRecursively(Object object, int sortingLayer, std::optional<int> order = {});

// When set, Render draws every material with this shader.
inline Engine::Ref<Engine::Shader> replaceShader;
// Draws the object's meshes at once, as the main camera sees them, at another place than where they are.
void Render(
    Object object, Engine::Vector3 position, Engine::Quaternion rotation, Engine::Vector3 scale = Engine::Vector3(1));

}

// The particle systems and clip animations of an object and its active children.
namespace SceneObjectAnimationExtension {

using Object = Engine::Ref<Engine::SceneObject>;

void SpeedFX(Object object, float speed);
void PlayFX(Object object);
// With `isNeedClean` the particles that still fly vanish too.
void StopFX(Object object, bool isNeedClean);
// Starts them all anew.
void ResetFX(Object object);
// Stops the animations and shows their first moment.
void ResetAnimationToStart(Object object);

}

}
