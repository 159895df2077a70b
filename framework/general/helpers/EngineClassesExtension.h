#pragma once

#include <string>

#include "engine/assets/Resources.h"
#include "engine/graphics/Material.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Modules::General {

namespace EngineClassesExtension {

// The scene's first T, an active one if possible. What survives scene loads belongs to no scene.
template <class T> Engine::Ref<T> GetRootComponent() {
    for (bool alsoInactive : {false, true})
        for (Engine::SceneObject* root : Engine::Scene::Roots())
            if (!root->SurvivesLoads())
                if (auto found = root->GetComponentBelow<T>(alsoInactive)) return found;
    return {};
}

// A copy of the template at a path; T is the template's object or one of its components. Empty when there is none.
template <class T> Engine::Ref<T> Instantiate(const std::string& path, Engine::Ref<Engine::SceneObject> parent) {
    auto object = Engine::Resources::Load<Engine::SceneObject>(path);
    if constexpr (std::is_same_v<T, Engine::SceneObject>) {
        return object ? Engine::Instantiate(*object, parent) : object;
    } else {
        auto component = object ? object->GetComponent<T>() : Engine::Ref<T>();
        return component ? Engine::Instantiate(*component, parent) : component;
    }
}

inline void SafeDestroy(Engine::Ref<Engine::Object> object) { Engine::Destroy(object); }

// Stretches a rectangle over its parent; other transforms stay as they are.
void FillParent(Engine::Transform& transform);
// Puts the object into the middle of its parent, or of the world, unturned and in its own size.
void LocalReset(Engine::Transform& transform, float z = 0);
void GlobalReset(Engine::Transform& transform, float z = 0);
// Gives the object a size in the world, whatever its parents' sizes. Below a parent of size 0 its scale becomes huge,
// but stays a number.
void SetGlobalScale(Engine::Transform& transform, Engine::Vector3 scale);

}

namespace TransformExtension {

void SetLocalPositionX(Engine::Transform& transform, float x);
void SetLocalPositionY(Engine::Transform& transform, float y);
void SetLocalPositionZ(Engine::Transform& transform, float z);
void SetGlobalPositionX(Engine::Transform& transform, float x);
void SetGlobalPositionY(Engine::Transform& transform, float y);
void SetGlobalPositionZ(Engine::Transform& transform, float z);
// The names on the way to an object, such as "/Root/Child"; empty for a missing one.
std::string FullTransformName(Engine::Ref<Engine::Transform> transform);

}

// The texture with the light that falls on a surface: older materials call it "_AO".
namespace MaterialExtension {

inline constexpr const char* LIGHTMAP_KEY = "_Lightmap";
inline constexpr const char* AO_KEY = "_AO";

bool IsAOMaterial(const Engine::Material& material);
Engine::Ref<Engine::Texture> GetLightmapTexture(const Engine::Material& material);
void SetLightmapTexture(Engine::Material& material, Engine::Ref<Engine::Texture> texture);

}

}
