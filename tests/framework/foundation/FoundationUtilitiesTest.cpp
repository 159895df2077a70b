#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "framework/foundation/Scheduler.h"
#include "framework/foundation/Utilities.h"
#include "tests/framework/general/LogLines.h"

using namespace Halvex;

namespace {

struct Step : SchedulerTask {
    explicit Step(std::function<bool()> step) : step(std::move(step)) {}
    bool Invoke() override { return step(); }
    std::function<bool()> step;
};

TEST(FoundationSchedulerTest, TasksMayComeAndGoWhileTheyAreStepped) {
    LogLines log;
    Scheduler scheduler;
    std::string heard;
    auto pass = [&] {
        scheduler.ProcessScheduledTasks();
        return std::exchange(heard, {});
    };
    auto add = [&](std::function<bool()> step) { return scheduler.AddTask(std::make_shared<Step>(step)); };
    Scheduler::Task removed;
    add([&] {
        heard += "a";
        scheduler.AddActionTask([&] { heard += "new"; });
        return true;
    });
    add([&] {
        heard += "b";
        scheduler.RemoveTask(removed);
        return false;
    });
    removed = scheduler.AddActionTask([&] { heard += "removed"; });
    add([&]() -> bool { throw Engine::InvalidOperationError("broken"); });
    add([&] {
        heard += "c";
        return false;
    });
    EXPECT_EQ(pass(), "abc");
    EXPECT_EQ(log.Take().size(), 1u);
    EXPECT_EQ(pass(), "bcnew");
    EXPECT_EQ(pass(), "bc");

    Scheduler delayed;
    int calls = 0;
    delayed.AddDelayedTask([&](int step) { calls += step; }, 0.5f, 1);
    for (int expected : {0, 0, 1, 1}) {
        Engine::Time::Advance(0.2f);
        delayed.ProcessScheduledTasks();
        EXPECT_EQ(calls, expected);
    }
}

Engine::Routine Count(int* steps) {
    for (int i = 0; i < 3; i++) {
        ++*steps;
        co_await Engine::NextFrame();
    }
}
Engine::Routine CountTwice(int* steps) {
    co_await Count(steps);
    co_await Count(steps);
}

TEST(FoundationUtilitiesTest, RoutinesRunAtOnceOrInSlices) {
    int steps = 0;
    RoutineHelper::ExecuteRoutineSynchronously(CountTwice(&steps));
    EXPECT_EQ(steps, 6);
    steps = 0;
    Engine::Routine sliced = RoutineHelper::RoutineWithTimeThreshold(CountTwice(&steps), 0);
    sliced.MoveNext();
    EXPECT_EQ(steps, 1);
    while (sliced.MoveNext()) {}
    EXPECT_EQ(steps, 6);
}

TEST(FoundationUtilitiesTest, CollectionsGoRound) {
    std::vector<int> three{1, 2, 3}, none;
    EXPECT_EQ(CollectionsHelper::GetNextIndex(three, 2), 0);
    EXPECT_EQ(CollectionsHelper::GetPreviousIndex(three, 0), 2);
    EXPECT_EQ(CollectionsHelper::GetNextIndex(none, 0), -1);
    EXPECT_EQ(CollectionsHelper::GetPreviousIndex(none, 5), -1);
    EXPECT_EQ(CollectionsHelper::ToFormatedString(three, ", ", "<", ">"), "<1>, <2>, <3>");
    EXPECT_EQ(CollectionsHelper::ToFormatedString(std::vector{1234567.5, 0.1}, ";"), "1234567.5;0.1");
    EXPECT_EQ(CollectionsHelper::ToFormatedString(std::vector<std::uint8_t>{7, 65}, ";"), "7;65");
    EXPECT_EQ(CollectionsHelper::ToFormatedString(std::vector<const char*>{"a", nullptr, "c"}, ";"), "a;;c");
    EXPECT_EQ(NormalizeHelper::MinMax(5, 0, 3), 3);
    EXPECT_EQ(NormalizeHelper::MinMax(-1, 0, 3), 0);
}

TEST(FoundationUtilitiesTest, AnswersFindTheirRequestOnce) {
    NativeRequestsDispatcher<NativeRequest> dispatcher;
    auto request = std::make_shared<NativeRequest>(5);
    dispatcher.Add(request);
    JsonNode node;
    EXPECT_FALSE(dispatcher.ParseJsonResponse("", node));
    EXPECT_FALSE(dispatcher.ParseJsonResponse(R"({"requestId":6})", node));
    EXPECT_EQ(dispatcher.ParseJsonResponse(R"({"requestId":5,"x":1})", node), request);
    EXPECT_EQ(node.OptInt32("x", 0), 1);
    EXPECT_FALSE(dispatcher.ParseJsonResponse(R"({"requestId":5})", node));
    EXPECT_THROW(dispatcher.ParseJsonResponse("{x 1}", node), Engine::FormatError);
}

TEST(FoundationUtilitiesTest, CopiesLieInTheMiddleOfTheirParent) {
    auto parent = Engine::SceneObject::Create("parent"), original = Engine::SceneObject::Create("original");
    parent->SetLayer(3);
    parent->GetTransform().SetLocalPosition({1, 2, 3});
    original->GetTransform().SetLocalScale(5);
    auto wrapper = original->AddComponent<BehaviourWrapper>();
    auto copy = PrefabHelper::Instantiate(wrapper, *parent, true);
    EXPECT_NE(copy, wrapper);
    EXPECT_EQ(copy->GetTransform().Position(), Engine::Vector3(1, 2, 3));
    EXPECT_EQ(copy->GetTransform().LocalScale(), Engine::Vector3(1));
    EXPECT_EQ(copy->Owner().Layer(), 3);
    EXPECT_EQ(PrefabHelper::Instantiate<BehaviourWrapper>(original, *parent)->Owner().Layer(), 0);
    EXPECT_FALSE(PrefabHelper::Instantiate(Engine::Ref<Engine::SceneObject>(), *parent));
    EXPECT_THROW(PrefabHelper::LoadPrefab<BehaviourWrapper>("Palette", *parent), Engine::InvalidCastError);
    int steps = 0;
    EXPECT_TRUE(RoutineHelper::StartRoutine(*copy, CountTwice(&steps), 0));
    EXPECT_EQ(steps, 1);
    EXPECT_THROW(SettingsAssetHelper::LoadOrCreate<Engine::TextAsset>("Missing", "File"), Engine::FileNotFoundError);
    Engine::Scene::Clear();
}

TEST(FoundationUtilitiesTest, APlainPlaceBecomesARectangle) {
    auto wrapper = Engine::SceneObject::Create("x")->AddComponent<BehaviourWrapper>();
    EXPECT_FALSE(wrapper->HasRectTransform());
    wrapper->GetRectTransform().SetSizeDelta({5, 5});
    EXPECT_TRUE(wrapper->HasRectTransform());
    Engine::Scene::Clear();
}

}
