#include "framework/general/pool/PoolableObjectInfo.h"

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "framework/general/pool/PoolManager.h"

namespace Modules::General {

DESCRIBED(PoolableObjectInfo)

void PoolableObjectInfo::ReturnToPool() {
    if (isInPool || pool.IsEmpty()) return;
    pool ? pool->Push(&Owner()) : Engine::Destroy(&Owner());
}

Ref<ObjectPool> PoolableObjectInfo::GetPool() {
    if (!pool) pool = Obsolete::PoolManager::Instance()->PoolForObject(&Owner());
    return pool;
}

void ObjectPoolHelper::ReturnToPool(Ref<SceneObject> instance) {
    if (!instance) return;
    if (auto info = instance->GetComponent<PoolableObjectInfo>())
        info->ReturnToPool();
    else
        Engine::Destroy(instance);
}

Ref<SceneObject> ObjectPoolHelper::Clone(
    Ref<SceneObject> prefab, bool createPool, const std::function<void(Ref<SceneObject>)>& preAction) {
    Ref<ObjectPool> pool;
    if (auto info = prefab->GetComponent<PoolableObjectInfo>())
        pool = info->GetPool();
    else if (createPool)
        pool = Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    if (auto instance = pool ? pool->Pop(preAction) : Ref<SceneObject>()) return instance;
    auto copy = Engine::Instantiate(*prefab);
    copy->SetName(prefab->Name());
    return copy;
}

}
