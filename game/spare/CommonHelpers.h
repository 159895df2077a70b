#pragma once

#include <string_view>

#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "game/common/CommonUtility.h"

namespace Engine {
class Camera;
}

// More small helpers.
namespace Game {

namespace CommonUtility {

using Engine::Ref;
using Engine::SceneObject;
using Engine::Vector2;
using Engine::Vector3;

constexpr float EPSILON = 1e-9f;

// Whether the screen has a notch, which this platform's game never reckons with, and the inset it would take.
constexpr bool IsIPhoneX() { return false; }
constexpr float IphoneXOffset() { return 65; }

void SetObjectActive(Ref<SceneObject> object, bool isActive);
void DestroyAllChildrens(Ref<SceneObject> object);
// Destroys every object below that has such a component, and the object itself if it has one.
template <class T> void DestroyAllChildrens(Ref<SceneObject> object) {
    for (const auto& component : object->GetComponentsBelow<T>(true)) Engine::Destroy(&component->Owner());
}
template <class T> std::vector<Ref<T>> GetFirstLevelChildrens(const SceneObject& object, bool includeInactive = false) {
    auto found = object.GetComponentsBelow<T>(includeInactive);
    std::erase_if(found, [&](const Ref<T>& component) { return component->Owner().Parent() != &object; });
    return found;
}

struct Contact {
    Vector2 point, normal;
};
Vector2 GetAverageContactPoint(const std::vector<Contact>& contacts);
Vector2 GetAverageNormal(const std::vector<Contact>& contacts);
// The point turned against the clock about the origin, then moved by the anchor.
Vector2 Rotate(Vector2 anchor, Vector2 point, float degrees);
Vector3 Rotate(Vector3 anchor, Vector3 point, float degrees);
Vector3 Clamp(Vector3 point, Vector3 minimum, Vector3 maximum);
bool SolveQuadraticEquation(float a, float b, float c, float& minRoot, float& maxRoot);
bool IsEqualRealNumbers(float x, float y);
// The next multiple of the step that isn't below the value.
float RoundToValue(float value, float step);
int RoundToValue(int value, int step);

}

namespace Utils {

// Copies of a mesh's first triangle, with the source's own texture places or with its middle in every corner.
Ref<Mesh> CreateMeshClone(Ref<Mesh> mesh);
Ref<Mesh> CreateMeshWithCentroids(Ref<Mesh> mesh);
void SetOpacity(Ref<Mesh> mesh, float opacity);

// The part of the world that an orthographic camera shows.
Engine::Rect GetRect(const Engine::Camera& camera);
bool InCamera(Engine::Vector3 point, const Engine::Camera& camera, float bottomOffset = 0, float topOffset = 0);

// How many steps lie before the first match; 0 when there is none.
template <class T> int GetCurrentIndexFrom(const std::vector<T>& items, const std::function<bool(const T&)>& match,
    const std::function<int(const T&)>& increment = {}) {
    int sum = 0;
    for (const T& item : items) {
        if (match(item)) return sum;
        sum += increment ? increment(item) : 1;
    }
    return 0;
}

// A positive seed gives the same order every time.
void ShuffleIndexes(std::vector<int>& order, int seed);
template <class T> void ShuffleEngineRandom(std::vector<T>& list, int seed = 0) {
    std::vector<int> order(list.size());
    for (std::size_t i = 0; i < order.size(); i++) order[i] = static_cast<int>(i);
    ShuffleIndexes(order, seed);
    std::vector<T> shuffled;
    for (int index : order) shuffled.push_back(std::move(list[index]));
    list = std::move(shuffled);
}

}

namespace ParseExt {
// How many characters stand after the first decimal point; a comma counts as one.
int GetTailLength(std::string_view number);
}

}
