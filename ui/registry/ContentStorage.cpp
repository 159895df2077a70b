/*
 * Turns entries of the registry into loaded assets and brings the pooled ones to the pool manager.
 * Every load passes through LoadOriginalObjectFromLinkWrapper, which answers a null entry with an
 * empty reference.
 */
#include "ui/registry/ContentStorage.h"

#include "engine/scene/SceneObject.h"
#include "framework/general/pool/PoolManager.h"

namespace Game {

using Engine::Object;
using Engine::Ref;
using Engine::SceneObject;
using Modules::General::Obsolete::PoolManager;

DESCRIBED(AssetLinkWrapper)
DESCRIBED(ContentStorage)

Ref<Object> ContentStorage::LoadOriginalObjectFromLinkWrapper(AssetLinkWrapper* wrapper) {
    return wrapper ? wrapper->link.GetAsset() : Ref<Object>();
}

Ref<SceneObject> ContentStorage::LoadObjectFromLinkWrapper(AssetLinkWrapper* wrapper) {
    auto prefab = LoadOriginalObjectFromLinkWrapper(wrapper).As<SceneObject>();
    // A null wrapper leaves prefab empty, so the test stops before shouldUsePool is read.
    if (prefab && wrapper->shouldUsePool) PoolManager::Instance()->PoolForObject(prefab);
    return prefab;
}

template <class T> void ContentStorage::TryInitializatePoolAtStart(std::map<T, AssetLinkWrapper>& links) {
    for (auto& [type, wrapper] : links)
        if (wrapper.preInstantiateCount > 0 && wrapper.shouldUsePool)
            if (auto prefab = LoadOriginalObjectFromLinkWrapper(&wrapper).template As<SceneObject>())
                PoolManager::Instance()->PoolForObject(prefab)->SetPreInstantiateCount(wrapper.preInstantiateCount);
}

void ContentStorage::InitializatePools() {
    TryInitializatePoolAtStart(screens);
    TryInitializatePoolAtStart(prefabs);
}

}
