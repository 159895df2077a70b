#pragma once

#include <unordered_map>

#include "framework/general/helpers/SingletonBehaviour.h"
#include "framework/general/pool/ObjectPool.h"

namespace Modules::General::Obsolete {

// Owns the pools, one for each object template.
class PoolManager : public SingletonBehaviour<PoolManager> {
public:
    static Ref<PoolManager> Instance();

    // The pool of a template. One that is made here extends as needed.
    Ref<ObjectPool> PoolForObject(Ref<SceneObject> prefab);
    Ref<ObjectPool> FindPool(Ref<SceneObject> prefab) const; // empty when there is none
    void RemoveObjectPool(Ref<ObjectPool> pool);
    // Holds the idle instances of pools that haven't started yet.
    Ref<SceneObject> PoolObjectsRoot();

protected:
    // Takes over the pools that the scene has put below it.
    void OnAwake() override;

private:
    std::unordered_map<Ref<SceneObject>, Ref<ObjectPool>> pools;
    Ref<SceneObject> poolObjectsRoot;

    DESCRIBE(PoolManager, SingletonBehaviour<PoolManager>)
};

}
