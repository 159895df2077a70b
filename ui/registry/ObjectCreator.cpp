#include "ui/registry/ObjectCreator.h"

#include "engine/core/Errors.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/ObjectPool.h"
#include "framework/general/pool/PoolManager.h"

namespace Game::ObjectCreator {

Ref<SceneObject> CreateObject(Ref<SceneObject> prefab, Ref<SceneObject> anchor, bool shouldUsePool, bool shouldReset) {
    if (!prefab) throw Engine::ArgumentNullError("prefab");
    Ref<SceneObject> object;
    if (shouldUsePool) {
        auto pool = Modules::General::Obsolete::PoolManager::Instance()->PoolForObject(prefab);
        object = pool->Pop([&](Ref<SceneObject> popped) { popped->SetParent(anchor); });
    } else {
        object = Engine::Instantiate(*prefab, anchor);
    }
    if (object && shouldReset) {
        auto& transform = object->GetTransform();
        transform.SetLocalScale(1);
        transform.SetLocalPosition({0, 0, 0});
        transform.SetLocalRotation({1, 0, 0, 0});
    }
    return object;
}

}
