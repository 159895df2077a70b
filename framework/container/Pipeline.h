#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Task.h"

namespace Modules::Halvex {

enum class PipelineStatus { None, WaitingToRun, Running, Succeeded, Failed, Canceled };
enum class PipelineTaskStatus { None, Succeeded, Failed, Canceled };
// When a task still runs although one before it has failed or somebody wants to stop. While all goes well, every task
// runs.
enum PipelineTaskRunCase : unsigned {
    RunNormally = 0,
    RunOnSuccess = 1,
    RunOnFailure = 2,
    RunOnCancel = 4,
    RunAlways = 7
};

class Pipeline;

// One piece of work on a context that the tasks of a pipeline share.
template <class Context> class IPipelineTask : public Engine::Interface {
public:
    virtual unsigned RunCase() const { return RunNormally; }
    // Called before the first task runs, for those that are there by then. An error ends the pipeline before it has run
    // any, and its status stays Running.
    virtual void Prepare(Pipeline&) {}
    virtual Engine::Task<PipelineTaskStatus> ExecuteAsync(Pipeline& pipeline, Context& context) = 0;
    // How the task has ended; None until then, and for one that was passed over.
    PipelineTaskStatus Status() const { return status; }

private:
    template <class> friend class PipelineBuilder;
    PipelineTaskStatus status = PipelineTaskStatus::None;
};

// Runs tasks one after another. A failed one, or a wish to cancel, stops only those that don't want to run then.
class Pipeline : public std::enable_shared_from_this<Pipeline> {
public:
    struct Step {
        std::function<unsigned()> runCase;
        std::function<void(Pipeline&)> prepare;
        std::function<Engine::Task<PipelineTaskStatus>(Pipeline&)> execute;
        std::function<void(PipelineTaskStatus)> end;
    };
    using Steps = std::shared_ptr<std::deque<Step>>;
    explicit Pipeline(Steps steps) : steps(std::move(steps)) {}

    PipelineStatus Status() const { return status; }
    bool IsCompleted() const { return status >= PipelineStatus::Succeeded; }
    bool IsCancellationRequested() const { return isCancellationRequested; }
    bool HasFailedTasks() const { return hasFailedTasks; }
    const std::vector<std::exception_ptr>& Exceptions() const { return exceptions; }
    // Asks to stop. The task that runs now isn't interrupted.
    void Cancel() { isCancellationRequested = true; }
    // Notes an error of a task that goes on in spite of it.
    void RegisterException(std::exception_ptr exception) { exceptions.push_back(std::move(exception)); }

    // Runs all tasks; a pipeline runs only once, and lives until then.
    Engine::Task<PipelineStatus> ExecuteAsync();

private:
    friend class PipelineExecutor;
    Steps steps;
    std::vector<std::exception_ptr> exceptions;
    PipelineStatus status = PipelineStatus::None;
    bool isCancellationRequested = false, hasFailedTasks = false;
};

// Runs pipelines in the order of adding, one at a time; also those that still wait when it ends.
class PipelineExecutor {
public:
    static PipelineExecutor& Instance();
    bool IsRunning() const { return state->isRunning; }
    // Throws for a pipeline that was added before.
    void Add(std::shared_ptr<Pipeline> pipeline);

private:
    struct State {
        std::deque<std::shared_ptr<Pipeline>> pipelines;
        bool isRunning = false;
    };
    static void RunNext(std::shared_ptr<State> state);
    std::shared_ptr<State> state = std::make_shared<State>();
};

// Good for one pipeline, which takes the tasks.
template <class Context> class PipelineBuilder {
public:
    explicit PipelineBuilder(std::shared_ptr<Context> context = std::make_shared<Context>())
        : context(std::move(context)) {}
    // What the tasks work on.
    const std::shared_ptr<Context>& GetContext() const { return context; }
    PipelineBuilder& SetExecutor(PipelineExecutor& value) {
        executor = &value;
        return *this;
    }
    // Tasks that are added while the pipeline runs join it.
    PipelineBuilder& AddTask(std::shared_ptr<IPipelineTask<Context>> task) {
        steps->push_back({[task] { return task->RunCase(); }, [task](Pipeline& pipeline) { task->Prepare(pipeline); },
            [task, context = context](Pipeline& pipeline) { return task->ExecuteAsync(pipeline, *context); },
            [task](PipelineTaskStatus status) { task->status = status; }});
        return *this;
    }
    std::shared_ptr<Pipeline> Build() const { return std::make_shared<Pipeline>(steps); }
    std::shared_ptr<Pipeline> BuildAndSubmit() const {
        auto pipeline = Build();
        executor->Add(pipeline);
        return pipeline;
    }

private:
    std::shared_ptr<Context> context;
    Pipeline::Steps steps = std::make_shared<std::deque<Pipeline::Step>>();
    PipelineExecutor* executor = &PipelineExecutor::Instance();
};

// Steps that work on one configuration, in order. A failing one ends the run; those after it wait for the next.
template <class Configuration> class ConfigurationQueue {
public:
    // The step answers a task or nothing.
    template <class Step> void Add(Step step) {
        if constexpr (std::is_void_v<std::invoke_result_t<Step, Configuration&>>)
            queue.push_back([step](Configuration& configuration) {
                step(configuration);
                return Engine::Task<>::Done();
            });
        else
            queue.push_back(std::move(step));
    }
    // The queue and the configuration must live until the task ends.
    Engine::Task<> Process(Configuration& configuration) {
        while (!queue.empty()) {
            auto step = std::move(queue.front());
            queue.pop_front();
            // The step of something that has gone answers nothing.
            if (Engine::Task<> running = step(configuration)) co_await running;
        }
    }

private:
    std::deque<std::function<Engine::Task<>(Configuration&)>> queue;
};

}
