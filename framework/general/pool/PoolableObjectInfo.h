#pragma once

#include "framework/general/pool/ObjectPool.h"

namespace Modules::General {

// On every instance that a pool has made: where it belongs and whether it is there.
class PoolableObjectInfo : public Engine::Component {
public:
    // Gives the object back, or destroys it when its pool has gone; nothing happens when it has none or is back
    // already.
    void ReturnToPool();
    // An object that comes from no pool gets one, of which it is the template.
    Ref<ObjectPool> GetPool();
    bool IsInPool() const { return isInPool; }
    // Tells one use of the object from the next.
    int HandOutCount() const { return handOutCount; }

private:
    friend class ObjectPool;
    Ref<ObjectPool> pool;
    bool isInPool = false;
    int handOutCount = 0;

    DESCRIBE(PoolableObjectInfo, Engine::Component, pool)
};

namespace ObjectPoolHelper {

// Gives an object back to its pool, or destroys it when there is none.
void ReturnToPool(Ref<SceneObject> instance);
// An instance from the template's pool, on request also from one that is made now; else a plain copy, without the
// action.
Ref<SceneObject> Clone(
    Ref<SceneObject> prefab, bool createPool, const std::function<void(Ref<SceneObject>)>& preAction = {});

}

}
