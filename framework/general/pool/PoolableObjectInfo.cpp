#include "framework/general/pool/PoolableObjectInfo.h"

#include "engine/scene/Scene.h"

namespace Modules::General {

void ObjectPoolHelper::ReturnToPool(Ref<SceneObject> instance) {
    if (!instance) return;
    if (auto info = instance->GetComponent<PoolableObjectInfo>()) info->ReturnToPool();
    else Engine::Destroy(instance);
}

}
