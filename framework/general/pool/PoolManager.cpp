#include "framework/general/pool/PoolManager.h"

#include "engine/core/Log.h"
#include "engine/scene/Transform.h"

namespace Modules::General::Obsolete {

DESCRIBED(PoolManager)

Ref<PoolManager> PoolManager::Instance() {
    auto manager = InstanceIfExist();
    return manager ? manager : SceneObject::Create("PoolManager")->AddComponent<PoolManager>();
}

void PoolManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    for (const auto& pool : Owner().GetComponentsBelow<ObjectPool>(true)) {
        if (!pool->Prefab())
            Engine::Log::Error("The pool '" + pool->Name() + "' has no template.");
        else if (!pools.emplace(pool->Prefab(), pool).second)
            Engine::Log::Error("Duplicate : " + pool->Prefab()->Name());
    }
}

Ref<ObjectPool> PoolManager::PoolForObject(Ref<SceneObject> prefab) {
    Ref<ObjectPool>& pool = pools[prefab];
    if (!pool) {
        pool = SceneObject::Create(prefab->Name() + "Pool", &Owner())->AddComponent<ObjectPool>();
        pool->GetTransform().SetPosition({0, 0, 0});
        pool->SetPrefab(prefab);
        pool->SetAutoExtend(true);
    }
    return pool;
}

Ref<ObjectPool> PoolManager::FindPool(Ref<SceneObject> prefab) const {
    auto found = pools.find(prefab);
    return found != pools.end() && found->second ? found->second : Ref<ObjectPool>();
}

void PoolManager::RemoveObjectPool(Ref<ObjectPool> pool) {
    std::erase_if(pools, [&](const auto& entry) { return entry.second == pool; });
}

Ref<SceneObject> PoolManager::PoolObjectsRoot() {
    if (!poolObjectsRoot) poolObjectsRoot = SceneObject::Create("PoolObjectsRoot");
    return poolObjectsRoot;
}

}
