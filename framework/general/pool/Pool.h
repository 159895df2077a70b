#pragma once

#include <list>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/scene/SceneObject.h"

// Pools by name, each for any number of object templates. Idle objects lie hidden under one object of the scene, those
// at work under another.
namespace Modules::General::Pool {

using Engine::Ref;
using Engine::SceneObject;

// For components that must forget their last use when their object goes back.
class IPoolRestorable : public Engine::Interface {
public:
    virtual void Restore() = 0;
};

class IPoolRespawnable : public Engine::Interface {
public:
    virtual void Respawn() = 0;
};

enum class PoolUnitStateType { None, Idle, Work };

class Pool;
class UnitGroup;

// One object that a pool has made.
class PoolUnit {
public:
    PoolUnit(UnitGroup& group, Ref<SceneObject> object) : group(group), object(object) {}
    PoolUnitStateType State() const { return state; }
    Ref<SceneObject> GetTargetGo() const { return object; }
    void Restore();

private:
    friend class UnitGroup;
    UnitGroup& group;
    Ref<SceneObject> object;
    PoolUnitStateType state = PoolUnitStateType::Idle;
};

// All objects of one template.
class UnitGroup {
public:
    explicit UnitGroup(Pool& pool) : pool(pool) {}
    // Makes the first instances; a second call does nothing.
    void SetTemplate(Ref<SceneObject> value);
    // The object that has been idle the longest, or a new one; empty without a template.
    Ref<SceneObject> Take();

private:
    friend class PoolUnit;
    void Restore(PoolUnit& unit);

    Pool& pool;
    Ref<SceneObject> prefab;
    std::list<PoolUnit*> idle, work;
};

class Pool {
public:
    Pool() = default;
    Pool(const Pool&) = delete;
    Pool& operator=(const Pool&) = delete;

    int CreatedCount() const { return static_cast<int>(units.size()); }
    Ref<SceneObject> TakeSceneObject(Ref<SceneObject> prefab);
    // False for an object that this pool hasn't made.
    bool Restore(Ref<SceneObject> object);

private:
    friend class UnitGroup;
    std::unordered_map<Ref<SceneObject>, std::unique_ptr<UnitGroup>> groups;
    std::unordered_map<Ref<SceneObject>, std::unique_ptr<PoolUnit>> units;
};

class PoolManager {
public:
    static PoolManager& Instance();

    // The pool of this name, made when missing.
    General::Pool::Pool& operator[](const std::string& name) { return pools[name]; }
    General::Pool::Pool& Pool() { return pools["Pool"]; }
    Ref<SceneObject> WorkAnchor() const { return workAnchor; }
    Ref<SceneObject> IdleAnchor() const { return idleAnchor; }

private:
    PoolManager();
    std::map<std::string, General::Pool::Pool> pools;
    Ref<SceneObject> workAnchor, idleAnchor;
};

}
