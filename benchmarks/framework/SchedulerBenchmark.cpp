#include <memory>
#include <vector>

#include "benchmarks/Compare.h"
#include "engine/scene/Scene.h"
#include "framework/general/scheduling/Scheduler.h"

using namespace Modules::General;

namespace {

struct PlainTask {
    float interval = 1e9f, elapsed = 0;
    bool isPaused = false;
    Engine::Action method = [] {};
};
std::vector<std::unique_ptr<PlainTask>> plainTasks;

const Comparison waiting(
    "a scheduler step over 10,000 waiting tasks against a loop over them", 3,
    [] {
        Engine::Scene::Clear();
        for (int i = 0; i < 10000; i++) {
            Scheduler::Instance()->CallMethodWithDelay(
                &plainTasks, [] {}, 1e9f);
            plainTasks.push_back(std::make_unique<PlainTask>());
        }
        Engine::Scene::Step(0.01f);
    },
    [] { Engine::Scene::Step(0.01f); },
    [] {
        for (auto& task : plainTasks)
            if (!task->isPaused && (task->elapsed += 0.01f) >= task->interval) task->method();
    });

}
