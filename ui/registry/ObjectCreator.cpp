/*
 * Puts copies of templates under an anchor, either new ones or ones taken from a pool.
 * CreateObject and TakeFromPool both finish in Center, while CreateInPlace leaves the placement
 * alone.
 */
#include "ui/registry/ObjectCreator.h"

#include "engine/core/Errors.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/ObjectPool.h"
#include "framework/general/pool/PoolManager.h"

namespace Game::ObjectCreator {

// Writes local values, so the parent must be set before this is called. The rotation {1, 0, 0, 0}
// is the identity, with w first.
static Ref<SceneObject> Center(Ref<SceneObject> object) {
    auto& transform = object->GetTransform();
    transform.SetLocalScale(1);
    transform.SetLocalPosition({0, 0, 0});
    transform.SetLocalRotation({1, 0, 0, 0});
    return object;
}

Ref<SceneObject> CreateInPlace(Ref<SceneObject> prefab, Ref<SceneObject> anchor) {
    if (!prefab) throw Engine::ArgumentNullError("prefab");
    return Engine::Instantiate(*prefab, anchor);
}

Ref<SceneObject> CreateObject(Ref<SceneObject> prefab, Ref<SceneObject> anchor) {
    return Center(CreateInPlace(prefab, anchor));
}

Ref<SceneObject> TakeFromPool(Ref<SceneObject> prefab, Ref<SceneObject> anchor) {
    if (!prefab) throw Engine::ArgumentNullError("prefab");
    auto pool = Modules::General::Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    // The anchor becomes the parent during Pop, and Center resets the placement afterwards.
    auto object = pool->Pop([&](Ref<SceneObject> popped) { popped->SetParent(anchor); });
    return object ? Center(object) : object;
}

}
