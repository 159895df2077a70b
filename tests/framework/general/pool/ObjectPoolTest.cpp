#include "framework/general/pool/ObjectPool.h"

#include <gtest/gtest.h>

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "framework/general/pool/Pool.h"
#include "framework/general/pool/PoolManager.h"
#include "framework/general/pool/PoolableReference.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;
using namespace Engine;

namespace {

std::string heard;

struct Bather : Component, IPoolCallback, Modules::General::Pool::IPoolRestorable {
    std::string mark = "a";
    void OnCreateFromPool() override { heard += mark + ".create "; }
    void OnReturnToPool() override { heard += mark + ".return "; }
    void OnPop() override { heard += mark + ".pop "; }
    void OnPush() override { heard += mark + ".push "; }
    void Restore() override { heard += mark + ".restore "; }
    DESCRIBE(Bather, (Component, IPoolCallback), mark)
};
DESCRIBED(Bather)

class ObjectPoolTest : public testing::Test {
protected:
    ObjectPoolTest() {
        heard.clear();
        prefab = CreateTemplate("Bather");
        prefab->AddComponent<Bather>();
        CreateTemplate("Towel", prefab)->AddComponent<Bather>()->mark = "b";
    }
    ~ObjectPoolTest() override { Scene::Clear(); }
    Ref<SceneObject> prefab;
};

TEST_F(ObjectPoolTest, InstancesWaitInactiveAndTellTheirComponents) {
    auto pool = Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    EXPECT_EQ(Obsolete::PoolManager::Instance()->PoolForObject(prefab), pool);
    pool->SetPreInstantiateCount(2);
    Scene::Step(0.1f);
    ASSERT_EQ(pool->GetObjectsCount(), 2);
    heard.clear();

    auto last = pool->Owner().Children().back();
    EXPECT_FALSE(last->IsActive());
    EXPECT_EQ(last->GetTransform().Position(), Vector3(0, 0, -1000));
    auto beach = SceneObject::Create("beach");
    auto instance = pool->Pop([&](Ref<SceneObject> popped) {
        heard += "place ";
        popped->SetParent(beach);
    });
    EXPECT_EQ(instance, last);
    EXPECT_EQ(heard, "place a.create b.create a.pop ");
    EXPECT_TRUE(instance->IsActiveInHierarchy());

    heard.clear();
    PoolableReference<Bather> reference(instance->GetComponent<Bather>());
    EXPECT_TRUE(reference.Get());
    ObjectPoolHelper::ReturnToPool(instance);
    ObjectPoolHelper::ReturnToPool(instance);
    pool->Push(instance);
    EXPECT_EQ(heard, "a.return b.return a.push ");
    EXPECT_EQ(pool->GetObjectsCount(), 2);
    EXPECT_EQ(pool->Pop(), instance);
    EXPECT_FALSE(reference.Get());

    heard.clear();
    instance->SetActive(false); // hidden, it still goes back
    ObjectPoolHelper::ReturnToPool(instance);
    EXPECT_EQ(heard, "a.return b.return a.push ");
}

TEST_F(ObjectPoolTest, AnEmptyPoolExtendsOnlyWhenItMay) {
    auto pool = SceneObject::Create("pool")->AddComponent<ObjectPool>();
    pool->SetPrefab(prefab);
    EXPECT_FALSE(pool->Pop());
    pool->SetAutoExtend(true);
    auto instance = pool->Pop();
    EXPECT_EQ(instance->Name(), "Bather");
    ObjectPoolHelper::ReturnToPool(instance);
    EXPECT_EQ(instance->Parent()->Name(), "PoolObjectsRoot"); // the pool hasn't started yet
    DestroyNow(instance);
    EXPECT_TRUE(pool->Pop());
    auto stranger = SceneObject::Create("stranger");
    auto orphan = pool->Pop();
    DestroyNow(&pool->Owner());
    for (auto& homeless : {stranger, orphan}) {
        ObjectPoolHelper::ReturnToPool(homeless);
        EXPECT_FALSE(homeless);
    }
}

TEST_F(ObjectPoolTest, AStrangerBelongsToThePoolThatTookIt) {
    auto pool = SceneObject::Create("pool")->AddComponent<ObjectPool>();
    auto stranger = SceneObject::Create("stranger");
    for (int i = 0; i < 2; i++) {
        i ? ObjectPoolHelper::ReturnToPool(stranger) : pool->Push(stranger);
        EXPECT_EQ(pool->Pop(), stranger);
    }
}

TEST_F(ObjectPoolTest, TheManagerTakesOverThePoolsBelowIt) {
    LogLines log;
    auto manager = SceneObject::Create("pools");
    for (int i = 0; i < 3; i++) {
        auto pool = SceneObject::Create("pool" + std::to_string(i), manager)->AddComponent<ObjectPool>();
        if (i < 2) pool->SetPrefab(prefab);
    }
    manager->AddComponent<Obsolete::PoolManager>();
    EXPECT_EQ(log.Take(), (Lines{"e:Duplicate : Bather", "e:The pool 'pool2' has no template."}));
    EXPECT_EQ(Obsolete::PoolManager::Instance()->PoolForObject(prefab)->Name(), "pool0");
}

TEST_F(ObjectPoolTest, CopiesComeFromAPoolWhereThereIsOne) {
    auto manager = Obsolete::PoolManager::Instance();
    auto count = [](Ref<SceneObject>) { heard += "placed "; };
    auto plain = ObjectPoolHelper::Clone(prefab, false, count);
    EXPECT_EQ(plain->Name(), "Bather");
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(manager->FindPool(prefab));
    auto pooled = ObjectPoolHelper::Clone(prefab, true, count);
    EXPECT_EQ(heard, "placed a.create b.create a.pop ");
    auto pool = manager->FindPool(prefab);
    EXPECT_EQ(pooled->GetComponent<PoolableObjectInfo>()->GetPool(), pool);
    manager->RemoveObjectPool(pool);
    EXPECT_FALSE(manager->FindPool(prefab));

    LogLines log;
    PoolableReference<Bather> reference(plain->GetComponent<Bather>());
    EXPECT_EQ(log.Take(), (Lines{"e:Object for PoolableReference must be poolable"}));
    EXPECT_TRUE(reference.Get());
}

TEST_F(ObjectPoolTest, WhatGoesBackKeepsItsSizeAndSoDoesItsCopy) {
    auto pool = Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    auto row = SceneObject::Create("row");
    row->GetTransform().SetLocalScale(0.8f);
    for (int refill = 0; refill < 3; refill++) {
        auto cell = pool->Pop();
        cell->SetParent(row, false);
        EXPECT_EQ(cell->GetTransform().LocalScale(), Vector3(1)) << refill;
        auto copy = Instantiate(*cell);
        for (const auto& each : {cell, copy}) {
            ObjectPoolHelper::ReturnToPool(each);
            EXPECT_EQ(each->GetTransform().Position(), Vector3(0, 0, -1000));
        }
        EXPECT_EQ(pool->GetObjectsCount(), 2 + refill);
    }
}

TEST_F(ObjectPoolTest, NamedPoolsGiveBackTheOneThatWaitedLongest) {
    auto& manager = Modules::General::Pool::PoolManager::Instance();
    auto& pool = manager.Pool();
    auto first = pool.TakeSceneObject(prefab), second = pool.TakeSceneObject(prefab);
    EXPECT_TRUE(first->IsActiveInHierarchy());
    EXPECT_FALSE(manager["other"].Restore(first));
    EXPECT_TRUE(pool.Restore(second));
    EXPECT_TRUE(pool.Restore(first));
    EXPECT_TRUE(pool.Restore(first)); // is back already
    EXPECT_EQ(heard, "a.restore a.restore a.restore ");
    EXPECT_FALSE(first->IsActiveInHierarchy());
    DestroyNow(second);
    EXPECT_EQ(pool.TakeSceneObject(prefab), first);
    EXPECT_NE(pool.TakeSceneObject(prefab), first);
    EXPECT_EQ(pool.CreatedCount(), 3);
}

// When a wave is over, the next one comes.
struct Wave : Component, IPoolCallback, Modules::General::Pool::IPoolRestorable {
    static inline std::function<Ref<SceneObject>()> take;
    static inline Ref<SceneObject> next;
    void OnReturnToPool() override { Follow(); }
    void Restore() override { Follow(); }
    static void Follow() {
        if (auto once = std::exchange(take, {})) next = once();
    }
    DESCRIBE(Wave, (Component, IPoolCallback, Modules::General::Pool::IPoolRestorable))
};
DESCRIBED(Wave)

TEST_F(ObjectPoolTest, WhatGoesBackIsntHandedOutMeanwhile) {
    prefab = CreateTemplate("Wave");
    prefab->AddComponent<Wave>();
    auto pool = Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    auto& named = Modules::General::Pool::PoolManager::Instance().Pool();
    auto wave = pool->Pop();
    Wave::take = [&] { return pool->Pop(); };
    ObjectPoolHelper::ReturnToPool(wave);
    ASSERT_TRUE(Wave::next);
    EXPECT_TRUE(Wave::next->IsActiveInHierarchy());
    wave = named.TakeSceneObject(prefab);
    Wave::take = [&] { return named.TakeSceneObject(prefab); };
    named.Restore(wave);
    EXPECT_TRUE(Wave::next->IsActiveInHierarchy());
}

}
