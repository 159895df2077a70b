#include "framework/container/Pipeline.h"

#include <gtest/gtest.h>

#include "engine/core/MainThread.h"
#include "engine/scene/Scene.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::Halvex;
using Engine::Task;

namespace {

struct Dough {
    std::string done;
};

struct Work : IPipelineTask<Dough> {
    Work(char name, unsigned runCase, std::function<void(Pipeline&)> action = {})
        : name(name), runCase(runCase), action(std::move(action)) {}
    char name;
    unsigned runCase;
    std::function<void(Pipeline&)> action;
    unsigned RunCase() const override { return runCase; }
    Task<PipelineTaskStatus> ExecuteAsync(Pipeline& pipeline, Dough& dough) override {
        dough.done += name;
        if (action) action(pipeline);
        return Task<PipelineTaskStatus>::From(PipelineTaskStatus::Succeeded);
    }
};

struct PipelineTest : testing::Test {
    std::shared_ptr<Dough> dough = std::make_shared<Dough>();
    PipelineBuilder<Dough> builder{dough};
    void Add(char name, unsigned runCase, std::function<void(Pipeline&)> action = {}) {
        builder.AddTask(std::make_shared<Work>(name, runCase, action));
    }
};

TEST_F(PipelineTest, AFailureLeavesOnlyThoseWhoWantIt) {
    Add('a', RunNormally);
    Add('b', RunNormally, [](Pipeline&) { throw std::runtime_error("burnt"); });
    Add('c', RunNormally);
    Add('d', RunOnFailure);
    auto pipeline = builder.Build();
    EXPECT_EQ(pipeline->ExecuteAsync().Result(), PipelineStatus::Failed);
    EXPECT_EQ(builder.GetContext()->done, "abd");
    EXPECT_EQ(pipeline->Exceptions().size(), 1u);
    EXPECT_THROW(pipeline->ExecuteAsync().Result(), Engine::InvalidOperationError);
}

TEST_F(PipelineTest, ExecutorsRunOneAfterTheOther) {
    LogLines log;
    Add('a', RunNormally, [](Pipeline& pipeline) { pipeline.Cancel(); });
    Add('b', RunOnSuccess);
    Add('c', RunAlways);
    auto first = builder.BuildAndSubmit();
    EXPECT_THROW(PipelineExecutor::Instance().Add(first), Engine::InvalidOperationError);
    auto second = PipelineBuilder<Dough>().BuildAndSubmit();
    for (int i = 0; i < 4; i++) Engine::MainThread::RunPosted();
    EXPECT_EQ(first->Status(), PipelineStatus::Canceled);
    EXPECT_EQ(second->Status(), PipelineStatus::Succeeded);
    EXPECT_EQ(dough->done, "ac");
    EXPECT_EQ(log.Take(), (Lines{"i:Executor: Started.", "i:Executor: Finished."}));
}

TEST_F(PipelineTest, WhatAnExecutorHasTakenRunsWithoutIt) {
    auto executor = std::make_unique<PipelineExecutor>();
    Add('a', RunNormally);
    builder.SetExecutor(*executor).BuildAndSubmit();
    auto second = PipelineBuilder<Dough>().SetExecutor(*executor).BuildAndSubmit();
    executor.reset();
    for (int i = 0; i < 4; i++) Engine::MainThread::RunPosted();
    EXPECT_EQ(second->Status(), PipelineStatus::Succeeded);
}

TEST_F(PipelineTest, TasksKnowHowTheyHaveEnded) {
    auto burnt = std::make_shared<Work>('a', RunNormally, [](Pipeline&) { throw std::runtime_error("burnt"); });
    auto left = std::make_shared<Work>('b', RunNormally), swept = std::make_shared<Work>('c', RunOnFailure);
    for (const auto& task : {burnt, left, swept}) builder.AddTask(task);
    builder.Build()->ExecuteAsync().Result();
    EXPECT_EQ(burnt->Status(), PipelineTaskStatus::Failed);
    EXPECT_EQ(left->Status(), PipelineTaskStatus::None);
    EXPECT_EQ(swept->Status(), PipelineTaskStatus::Succeeded);
}

struct Oven : IPipelineTask<Dough> {
    Engine::TaskSource<PipelineTaskStatus> bell;
    Task<PipelineTaskStatus> ExecuteAsync(Pipeline&, Dough&) override { return bell.GetTask(); }
};

TEST_F(PipelineTest, LivesUntilItHasRun) {
    auto oven = std::make_shared<Oven>();
    builder.AddTask(oven);
    Add('b', RunNormally);
    auto pipeline = builder.Build();
    std::weak_ptr weak = pipeline;
    Task<PipelineStatus> baked = std::exchange(pipeline, nullptr)->ExecuteAsync();
    EXPECT_FALSE(weak.expired());
    oven->bell.TrySet(PipelineTaskStatus::Succeeded);
    EXPECT_EQ(baked.Result(), PipelineStatus::Succeeded);
    EXPECT_TRUE(weak.expired());
    EXPECT_EQ(dough->done, "b");
}

TEST(ConfigurationQueueTest, GoesOnBehindAFailedStep) {
    ConfigurationQueue<std::string> queue;
    queue.Add([](std::string& text) { text += "a"; });
    queue.Add([](std::string&) -> Task<> { throw std::runtime_error("no"); });
    queue.Add([](std::string& text) {
        text += "c";
        return Task<>::Done();
    });
    std::string text;
    EXPECT_EQ(queue.Process(text).Status(), Engine::TaskStatus::Failed);
    EXPECT_EQ(text, "a");
    EXPECT_TRUE(queue.Process(text).HasSucceeded());
    EXPECT_EQ(text, "ac");
}

struct Stove : Engine::Component {
    Task<> Heat(std::string& text) {
        text += "heat";
        return Task<>::Done();
    }
    DESCRIBE(Stove, Engine::Component)
};
DESCRIBED(Stove)

TEST(ConfigurationQueueTest, PassesOverTheStepOfSomethingThatHasGone) {
    auto stove = Engine::SceneObject::Create("kitchen")->AddComponent<Stove>();
    ConfigurationQueue<std::string> queue;
    queue.Add(Engine::Bind(stove.Get(), &Stove::Heat));
    queue.Add([](std::string& text) { text += "bake"; });
    Engine::Scene::Clear();
    std::string text;
    EXPECT_TRUE(queue.Process(text).HasSucceeded());
    EXPECT_EQ(text, "bake");
}

}
