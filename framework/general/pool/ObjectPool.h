#pragma once

#include <functional>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Modules::General {

using Engine::Ref;
using Engine::SceneObject;

// For components of pooled objects: the first two also reach those on active objects below, the last two only those on
// the object itself.
class IPoolCallback : public Engine::Interface {
public:
    virtual void OnCreateFromPool() {}
    virtual void OnReturnToPool() {}
    virtual void OnPop() {}
    virtual void OnPush() {}
};

// Keeps inactive instances of one object template for the next who needs one. Nothing shrinks it.
class ObjectPool : public Engine::Component {
public:
    Ref<SceneObject> Prefab() const { return prefab; }
    void SetPrefab(Ref<SceneObject> value) { prefab = value; }
    // How many instances are made before the pool's first frame.
    void SetPreInstantiateCount(int value) { preInstantiateCount = value; }
    // Whether an empty pool makes a new instance.
    void SetAutoExtend(bool value) { autoExtend = value; }
    int GetObjectsCount() const { return static_cast<int>(idle.size()); }
    int GetStackLength() const { return GetObjectsCount(); }

    // An active instance, or nothing when the pool is empty and doesn't extend. The action runs before the instance's
    // components hear of it.
    Ref<SceneObject> Pop(const std::function<void(Ref<SceneObject>)>& preAction = {});
    // Also takes objects that it hasn't made; from then on they come back to it.
    void Push(Ref<SceneObject> instance);
    // Makes an instance that doesn't lie in the pool yet, named as the template.
    Ref<SceneObject> CreateNewObject();
    // The bare stack of waiting instances: none of them is changed or told. An empty one answers nothing.
    void PushObject(Ref<SceneObject> instance) { idle.push_back(instance); }
    Ref<SceneObject> PopObject();
    Ref<SceneObject> PopObjectForUnload() { return PopObject(); }

protected:
    void OnStart() override;

private:
    // Notes on the object that it belongs to this pool.
    class PoolableObjectInfo& TakeOver(SceneObject& instance);

    Ref<SceneObject> prefab, parent;
    int preInstantiateCount = 0;
    bool autoExtend = false;
    std::vector<Ref<SceneObject>> idle;

    DESCRIBE(ObjectPool, Engine::Component, prefab, preInstantiateCount, autoExtend)
};

}
