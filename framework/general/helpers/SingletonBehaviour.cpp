/*
 * Finds the shared parent object by name or makes one that survives scene loads, and remembers it
 * for later calls.
 */
#include "framework/general/helpers/SingletonBehaviour.h"

#include "engine/scene/Scene.h"

namespace Modules::General {

Engine::Ref<Engine::SceneObject> AutoSingletonsRoot() {
    static Engine::Ref<Engine::SceneObject> root;
    if (root) return root;
    root = Engine::Scene::Find("AutoSingletons");
    if (!root) {
        root = Engine::SceneObject::Create("AutoSingletons");
        root->SetSurvivesLoads(true);
    }
    return root;
}

}
