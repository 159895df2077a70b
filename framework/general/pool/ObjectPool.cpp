/*
 * Lends out instances of a template and takes them back. Pop takes the instance that was put back
 * last, or makes one if allowed, then activates it and tells its components; Push tells them,
 * hides the object and stores it. TakeOver ties an object to this pool through its
 * PoolableObjectInfo, which Pop relies on.
 */
#include "framework/general/pool/ObjectPool.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/PoolManager.h"
#include "framework/general/pool/PoolableObjectInfo.h"

namespace Modules::General {

DESCRIBED(ObjectPool)

void ObjectPool::OnStart() {
    // Set before the first Push, which would otherwise place the instances under the pool
    // manager's root.
    parent = &Owner();
    for (int i = 0; i < preInstantiateCount; i++) Push(CreateNewObject());
}

Ref<SceneObject> ObjectPool::CreateNewObject() {
    if (!prefab) throw Engine::InvalidOperationError("The pool '" + Name() + "' has no template.");
    auto instance = Engine::Instantiate(*prefab);
    instance->SetName(prefab->Name());
    TakeOver(*instance);
    return instance;
}

PoolableObjectInfo& ObjectPool::TakeOver(SceneObject& instance) {
    auto info = instance.NeedComponent<PoolableObjectInfo>();
    info->pool = this;
    return *info;
}

Ref<SceneObject> ObjectPool::PopObject() {
    Ref<SceneObject> instance;
    while (!instance && !idle.empty()) { // some may have been destroyed while they waited
        instance = idle.back();
        idle.pop_back();
    }
    return instance;
}

// Those who hear of the pool: on the instance, also when it is hidden, and on what is active below.
static std::vector<Ref<IPoolCallback>> Concerned(const SceneObject& instance) {
    auto all = instance.GetComponents<IPoolCallback>();
    for (const SceneObject* child : instance.Children())
        for (const auto& component : child->GetComponentsBelow<IPoolCallback>()) all.push_back(component);
    return all;
}

Ref<SceneObject> ObjectPool::Pop(const std::function<void(Ref<SceneObject>)>& preAction) {
    Ref<SceneObject> instance = PopObject();
    if (!instance && autoExtend) instance = CreateNewObject();
    if (!instance) return {};

    // Activation comes before the callbacks, because Concerned passes over children that aren't
    // active.
    instance->SetActive(true);
    auto info = instance->GetComponent<PoolableObjectInfo>();
    info->isInPool = false;
    info->handOutCount++;
    if (preAction) preAction(instance);
    for (auto& component : Concerned(*instance)) component->OnCreateFromPool();
    for (auto& component : instance->GetComponents<IPoolCallback>()) component->OnPop();
    return instance;
}

void ObjectPool::Push(Ref<SceneObject> instance) {
    // An object already waiting is refused; listed twice, it could be handed to two users at once.
    if (!instance || instance->IsDoomed() || std::find(idle.begin(), idle.end(), instance) != idle.end()) return;
    TakeOver(*instance).isInPool = true;
    // The components are told while the object is still as its user left it, before it is moved
    // and hidden.
    for (auto& component : Concerned(*instance)) component->OnReturnToPool();
    for (auto& component : instance->GetComponents<IPoolCallback>()) component->OnPush();
    instance->SetParent(parent ? parent : Obsolete::PoolManager::Instance()->PoolObjectsRoot(), false);
    instance->GetTransform().SetPosition({0, 0, -1000});
    instance->SetActive(false);
    // Stored last, so a callback that pops from this pool can't receive an object that is still
    // being put away.
    PushObject(instance);
}

}
