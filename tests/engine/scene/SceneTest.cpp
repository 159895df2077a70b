#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/core/Errors.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Transform.h"

using namespace Engine;

namespace {

std::string calls;

// Writes down every call it gets.
class Witness : public Component {
public:
    std::string mark = "w";
    Ref<Witness> friendOfIt;
    std::vector<Ref<SceneObject>> places;
    bool failsInUpdate = false;
    std::shared_ptr<int> burden;

    Routine Count(int frames) {
        for (int i = 0; i < frames; i++) {
            calls += mark + "r" + std::to_string(i) + " ";
            co_await NextFrame();
        }
    }

protected:
    void OnAwake() override { Note("awake"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void Update() override {
        Note("update");
        if (failsInUpdate) throw std::runtime_error("no oil");
    }
    void LateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }

private:
    void Note(const char* call) { calls += mark + "." + call + " "; }

    DESCRIBE(Witness, Component, mark, friendOfIt, places)
};
DESCRIBED(Witness)

class SceneTest : public testing::Test {
protected:
    SceneTest() { calls.clear(); }
    ~SceneTest() override { Scene::Clear(); }

    static std::string Take() { return std::exchange(calls, {}); }
    static Ref<Witness> Add(const char* mark, Ref<SceneObject> parent = {}) {
        auto witness = SceneObject::Create(mark, parent)->AddComponent<Witness>();
        witness->mark = mark;
        return witness;
    }
};

TEST_F(SceneTest, CallsComeInTheirFixedOrder) {
    auto witness = Add("w");
    EXPECT_EQ(Take(), "w.awake w.enable ");
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "w.start w.update w.late ");
    witness->SetEnabled(false);
    witness->SetEnabled(true);
    EXPECT_EQ(Take(), "w.disable w.enable ");
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "w.update w.late ");
    Destroy(witness);
    EXPECT_FALSE(witness);
    EXPECT_EQ(witness->mark, "w"); // harmless until the frame ends
    EXPECT_EQ(Take(), "");
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "w.disable w.destroy ");
    EXPECT_THROW(witness->mark.size(), std::exception);
}

TEST_F(SceneTest, SwitchingAnObjectReachesEverythingBelowInsideTheCall) {
    auto street = SceneObject::Create("street");
    street->SetActive(false);
    auto witness = Add("w", street);
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "");
    street->SetActive(true);
    EXPECT_EQ(Take(), "w.awake w.enable ");
    street->SetActive(false);
    EXPECT_EQ(Take(), "w.disable ");
    EXPECT_EQ(street->GetComponentBelow<Witness>(true), witness);
    EXPECT_FALSE(Scene::Find("street")->GetComponentBelow<Witness>());
}

TEST_F(SceneTest, AnErrorStopsNeitherTheFrameNorTheOthers) {
    Add("a")->failsInUpdate = true;
    Add("b");
    Take();
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "a.start b.start a.update b.update a.late b.late ");
}

TEST_F(SceneTest, UpdatesKeepTheOrderOfWaking) {
    auto a = Add("a");
    Add("b");
    Scene::Step(0.1f);
    a->SetEnabled(false);
    Scene::Step(0.1f);
    a->SetEnabled(true);
    Take();
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "a.update b.update a.late b.late ");
}

TEST_F(SceneTest, RoutinesStepOnceAFrameAndEndWithTheirObject) {
    auto witness = Add("w");
    Take();
    witness->StartRoutine(witness->Count(3));
    EXPECT_EQ(Take(), "wr0 ");
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "w.start w.update wr1 w.late ");
    witness->Owner().SetActive(false);
    witness->Owner().SetActive(true);
    Take();
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "w.update w.late ");
    witness->StartRoutine(witness->Count(3));
    Take();
    Destroy(&witness->Owner());
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "w.disable w.destroy ");
}

TEST_F(SceneTest, RoutinesOfASwitchedOffComponentEndWithItsObjectToo) {
    auto witness = Add("w");
    witness->SetEnabled(false);
    witness->StartRoutine(witness->Count(5));
    Scene::Step(0.1f);
    Take();
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "wr2 ");
    witness->Owner().SetActive(false);
    Scene::Step(0.1f);
    witness->Owner().SetActive(true);
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "");
}

// Adds another component to its own object while it wakes.
class Founder : public Component {
protected:
    void OnAwake() override {
        calls += "founding ";
        Owner().AddComponent<Witness>();
        calls += "founded ";
    }
    void OnEnable() override { calls += "enabled "; }
    DESCRIBE(Founder, Component)
};
DESCRIBED(Founder)

TEST_F(SceneTest, AComponentIsEnabledOnlyAfterItsWholeWaking) {
    SceneObject::Create("founder")->AddComponent<Founder>();
    EXPECT_EQ(Take(), "founding w.awake w.enable founded enabled ");
}

TEST_F(SceneTest, EverythingBelowADestroyedObjectIsFreed) {
    auto root = SceneObject::Create("root");
    auto outer = Add("o", root), inner = Add("i", &outer->Owner()), last = Add("l", &inner->Owner());
    last->burden = std::make_shared<int>();
    std::weak_ptr<int> burden = last->burden;
    Take();
    Destroy(&inner->Owner());
    DestroyNow(root); // while a part of it still waits for the end of the frame
    EXPECT_EQ(Take(), "o.disable i.disable l.disable o.destroy i.destroy l.destroy ");
    Scene::Step(0.1f);
    EXPECT_EQ(Take(), "");
    for (const auto& gone : {outer, inner, last}) EXPECT_THROW(gone->mark.size(), std::exception);
    EXPECT_TRUE(burden.expired());
}

// Says goodbye to those it knows, and tries to save itself and one of them.
class Leaver : public Component {
public:
    Ref<Component> other;

protected:
    void OnDisable() override { Say("disable"); }
    void OnDestroy() override {
        Say("destroy");
        Destroy(this);
        DestroyNow(&Owner());
        if (other) other->Owner().SetParent({});
        Owner().SetActive(false);
        Owner().SetActive(true);
    }

private:
    void Say(const char* call) {
        calls += std::string(call) + (Ref(this) ? " I" : "") + (other ? " you" : "") +
            (GetComponent<Leaver>() == this ? " found " : " ");
    }
    DESCRIBE(Leaver, Component, other)
};
DESCRIBED(Leaver)

TEST_F(SceneTest, WhatGoesTogetherIsThereForItsLastCalls) {
    auto before = LivingObjects().size();
    auto parent = SceneObject::Create("parent");
    auto child = SceneObject::Create("child", parent)->AddComponent<Component>();
    auto leaver = parent->AddComponent<Leaver>();
    leaver->other = child;
    Destroy(parent);
    EXPECT_FALSE(parent || child || leaver);
    Scene::Step(0);
    EXPECT_EQ(Take(), "disable I you found destroy I you found ");
    EXPECT_FALSE(parent || child || leaver);
    EXPECT_EQ(LivingObjects().size(), before);

    leaver = SceneObject::Create("alone")->AddComponent<Leaver>();
    DestroyNow(leaver);
    EXPECT_EQ(Take(), "disable I found destroy I found ");
    EXPECT_FALSE(leaver);
}

TEST_F(SceneTest, WhoLeavesIsThereForHisLastCallsHoweverTheyCome) {
    for (int way = 0; way < 4; way++) {
        auto parent = SceneObject::Create("parent");
        auto object = SceneObject::Create("object", parent);
        auto leaver = object->AddComponent<Leaver>();
        leaver->other = parent->AddComponent<Component>();
        Ref<Component> beside = object->AddComponent<Component>();
        if (way == 1) Destroy(beside);
        if (way == 2) Destroy(object);
        Destroy(parent);
        if (way == 3) object->SetActive(false);
        Scene::Step(0);
        EXPECT_EQ(Take(), "disable I you found destroy I you found ") << way;
        EXPECT_FALSE(leaver) << way;
    }
    auto object = SceneObject::Create("object");
    Destroy(object->AddComponent<Leaver>());
    object->AddComponent<Component>(); // in its place
    Scene::Step(0);
    EXPECT_EQ(Take(), "disable I found destroy I found ");
}

// Wants another of its kind when it goes, as a careless use of a singleton does.
class Phoenix : public Component {
protected:
    void OnDestroy() override { SceneObject::Create("phoenix")->AddComponent<Phoenix>(); }
    DESCRIBE(Phoenix, Component)
};
DESCRIBED(Phoenix)

TEST_F(SceneTest, ObjectsMadeWhileEverythingEndsDontKeepItFromEnding) {
    SceneObject::Create("phoenix")->AddComponent<Phoenix>();
    Scene::Clear();
    EXPECT_TRUE(Scene::Roots().empty());
}

class Ear : public Component {
public:
    static inline Event<int> OnBell;
    int heard = 0;
    void StopHearing() { OnBell -= Bind(this, &Ear::Hear); }

protected:
    void OnEnable() override {
        Listen(OnBell, &Ear::Hear);
        Listen(OnBell, [this](int strokes) { heard += strokes; });
    }

private:
    void Hear(int strokes) { heard += 100 * strokes; }
    DESCRIBE(Ear, Component, heard)
};
DESCRIBED(Ear)

TEST_F(SceneTest, ListeningEndsWithBeingEnabled) {
    auto ear = SceneObject::Create("ear")->AddComponent<Ear>();
    Ear::OnBell(1);
    EXPECT_EQ(ear->heard, 101);
    ear->SetEnabled(false);
    Ear::OnBell(1);
    EXPECT_EQ(ear->heard, 101);
    EXPECT_TRUE(Ear::OnBell.IsEmpty());
    ear->SetEnabled(true);
    Ear::OnBell(1);
    EXPECT_EQ(ear->heard, 202);
    ear->StopHearing();
    Ear::OnBell(1);
    EXPECT_EQ(ear->heard, 203);
    Destroy(&ear->Owner());
    Ear::OnBell(1);
    EXPECT_EQ(ear->heard, 203) << "it has gone, though not its memory";
    Scene::Clear();
    Ear::OnBell(1);
    EXPECT_TRUE(Ear::OnBell.IsEmpty());
}

TEST_F(SceneTest, CopiesReferToTheirOwnParts) {
    auto root = CreateTemplate("root");
    auto hook = CreateTemplate("hook", root);
    auto outside = SceneObject::Create("outside");
    auto first = root->AddComponent<Witness>();
    auto second = hook->AddComponent<Witness>();
    second->mark = "s";
    first->friendOfIt = second;
    first->places = {hook, outside};
    EXPECT_EQ(Take(), "");

    auto copy = Instantiate(*first.Get());
    EXPECT_EQ(Take(), "w.awake w.enable s.awake s.enable ");
    ASSERT_TRUE(copy->friendOfIt);
    EXPECT_NE(copy->friendOfIt, second);
    EXPECT_EQ(copy->friendOfIt->mark, "s");
    EXPECT_EQ(copy->places[0], copy->Owner().Find("hook"));
    EXPECT_EQ(copy->places[1], outside);
}

TEST_F(SceneTest, ATemplateStaysOutOfTheScene) {
    auto original = CreateTemplate("original");
    original->SetSiblingIndex(0);
    EXPECT_FALSE(Scene::Find("original"));
    DestroyNow(original);
}

TEST_F(SceneTest, AParentChangeKeepsWhatIsAskedFor) {
    auto parent = SceneObject::Create("parent");
    parent->GetTransform().SetLocalPosition({10, 0, 0});
    parent->GetTransform().SetLocalScale(2);
    parent->GetTransform().SetLocalEuler({0, 0, 90});
    auto child = SceneObject::Create("child");
    child->GetTransform().SetLocalPosition({1, 2, 0});
    child->SetParent(parent);
    EXPECT_LT(glm::distance(child->GetTransform().Position(), Vector3(1, 2, 0)), 1e-5f);
    child->SetParent({});
    child->GetTransform().SetLocalPosition({1, 0, 0});
    child->SetParent(parent, false);
    EXPECT_LT(glm::distance(child->GetTransform().Position(), Vector3(10, 2, 0)), 1e-5f);
}

TEST_F(SceneTest, AnglesAreReadAsTheyWereWritten) {
    auto parent = SceneObject::Create("parent"), child = SceneObject::Create("child", parent);
    parent->GetTransform().SetLocalEuler({20, 70, 130});
    auto& place = child->GetTransform();
    auto expect = [](Vector3 angles, Vector3 expected) { EXPECT_LT(glm::distance(angles, expected), 0.001f); };
    for (float x : {80, 100, 260}) { // beyond 90 the same rotation has smaller angles too
        place.SetLocalEuler({x, -10, 370});
        expect(place.LocalEuler(), {x, 350, 10});
        place.SetEuler({x, -10, 370});
        expect(place.Euler(), {x, 350, 10});
    }
    place.SetLocalRotation(FromEuler({40, 50, 60}));
    expect(place.LocalEuler(), {40, 50, 60});
}

TEST_F(SceneTest, AnAssetLivesAsLongAsItIsHeld) {
    struct Burden : Asset {
        explicit Burden(int& count) : count(count) { count++; }
        ~Burden() override { count--; }
        int& count;
    };
    int alive = 0;
    struct Case {
        const char* name;
        std::function<void(Ref<Burden>&)> letGo;
    };
    for (const Case& way : {Case{"forgotten", [](Ref<Burden>& held) { held = {}; }},
             Case{"destroyed", [](Ref<Burden>& held) { Destroy(held); }},
             Case{"both", [](Ref<Burden>& held) { Destroy(std::exchange(held, {})); }}}) {
        SCOPED_TRACE(way.name);
        Ref<Burden> held = Make<Burden>(alive);
        std::vector<Ref<Object>> others(3, held);
        others.clear();
        Scene::Step(0);
        EXPECT_EQ(alive, 1);
        Burden* plain = held.Get();
        way.letGo(held);
        EXPECT_EQ(plain->count, 1); // until the end of the frame
        Scene::Step(0);
        EXPECT_EQ(alive, 0);
        EXPECT_FALSE(held);
        // Its place in the books may be taken by others while old handles are about.
        Ref<Burden> next = Make<Burden>(alive);
        held = {};
        Scene::Step(0);
        EXPECT_EQ(alive, 1);
    }
}

TEST_F(SceneTest, WhatIsPutUnderADestroyedParentGoesWithIt) {
    auto original = CreateTemplate("original");
    original->AddComponent<Witness>();
    auto parent = SceneObject::Create("parent"), moved = SceneObject::Create("moved");
    auto before = LivingObjects().size();
    Destroy(parent);
    auto child = SceneObject::Create("child", parent);
    child->AddComponent<Witness>();
    Instantiate(*original, parent);
    moved->SetParent(parent);
    EXPECT_FALSE(child || moved);
    Scene::Step(0);
    EXPECT_TRUE(Scene::Roots().empty());
    EXPECT_EQ(LivingObjects().size(), before - 4); // two objects with their places
    EXPECT_EQ(Take(), "");
    EXPECT_THROW(SceneObject::Create("late", parent), NullReferenceError);
    EXPECT_THROW(Instantiate(*original, parent), NullReferenceError);
    EXPECT_TRUE(Scene::Roots().empty());
    Destroy(original);
}

TEST_F(SceneTest, WhatMovesBelowSomethingSqueezedToNothingComesBackWithIt) {
    auto parent = SceneObject::Create("parent");
    parent->GetTransform().SetLocalPosition({10, 0, 0});
    parent->GetTransform().SetLocalScale(0);
    auto child = SceneObject::Create("child");
    child->GetTransform().SetLocalPosition({1, 2, 0});
    child->SetParent(parent);
    parent->GetTransform().SetLocalScale(1);
    EXPECT_EQ(child->GetTransform().Position(), Vector3(1, 2, 0));
    EXPECT_EQ(child->GetTransform().Scale(), Vector3(1));
    parent->GetTransform().SetLocalScale(0);
    child->SetParent({});
    EXPECT_EQ(child->GetTransform().Scale(), Vector3(1));
}

}
