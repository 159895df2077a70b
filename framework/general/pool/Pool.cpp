#include "framework/general/pool/Pool.h"

#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"

namespace Modules::General::Pool {

void PoolUnit::Restore() {
    if (!object) return;
    for (auto& component : object->GetComponents<IPoolRestorable>()) component->Restore();
    object->SetParent(PoolManager::Instance().IdleAnchor());
    group.Restore(*this);
}

void UnitGroup::SetTemplate(Ref<SceneObject> value) {
    if (prefab)
        Engine::Log::Error("You can't reset the template!");
    else
        prefab = value;
}

Ref<SceneObject> UnitGroup::Take() {
    idle.remove_if([](const PoolUnit* unit) { return !unit->object; }); // destroyed while they waited
    if (idle.empty()) {
        if (!prefab) return {};
        auto object = Engine::Instantiate(*prefab);
        idle.push_back(pool.units.emplace(object, std::make_unique<PoolUnit>(*this, object)).first->second.get());
    }
    PoolUnit& unit = *idle.front();
    work.splice(work.end(), idle, idle.begin());
    unit.state = PoolUnitStateType::Work;
    unit.object->SetParent(PoolManager::Instance().WorkAnchor());
    return unit.object;
}

void UnitGroup::Restore(PoolUnit& unit) {
    if (unit.state != PoolUnitStateType::Work) return;
    work.remove(&unit);
    idle.push_back(&unit);
    unit.state = PoolUnitStateType::Idle;
}

Ref<SceneObject> Pool::TakeSceneObject(Ref<SceneObject> prefab) {
    auto& group = groups[prefab];
    if (!group) {
        group = std::make_unique<UnitGroup>(*this);
        group->SetTemplate(prefab);
    }
    return group->Take();
}

bool Pool::Restore(Ref<SceneObject> object) {
    auto unit = units.find(object);
    if (unit == units.end()) return false;
    unit->second->Restore();
    return true;
}

PoolManager::PoolManager() {
    auto root = SceneObject::Create("PoolManager");
    root->SetSurvivesLoads(true);
    workAnchor = SceneObject::Create("Work", root);
    idleAnchor = SceneObject::Create("Idle", root);
    idleAnchor->SetActive(false);
}

PoolManager& PoolManager::Instance() {
    static PoolManager manager;
    return manager;
}

}
