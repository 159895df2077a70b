#include "framework/container/Pipeline.h"

#include "engine/core/Log.h"

namespace Modules::Halvex {

Engine::Task<PipelineStatus> Pipeline::ExecuteAsync() {
    if (status > PipelineStatus::WaitingToRun)
        throw Engine::InvalidOperationError("The pipeline is already awaiting execution.");
    auto self = shared_from_this();
    status = PipelineStatus::Running;
    for (const Step& step : std::deque(*steps)) step.prepare(*this);
    while (!steps->empty()) {
        Step step = std::move(steps->front());
        steps->pop_front();
        unsigned runCase = step.runCase();
        if ((hasFailedTasks && !(runCase & RunOnFailure)) || (isCancellationRequested && !(runCase & RunOnCancel)))
            continue;
        PipelineTaskStatus ended = PipelineTaskStatus::Failed;
        try {
            ended = co_await step.execute(*this);
        } catch (...) {
            Engine::Log::Exception(std::current_exception());
            RegisterException(std::current_exception());
        }
        step.end(ended);
        hasFailedTasks |= ended == PipelineTaskStatus::Failed;
    }
    status = isCancellationRequested ? PipelineStatus::Canceled
        : hasFailedTasks             ? PipelineStatus::Failed
                                     : PipelineStatus::Succeeded;
    co_return status;
}

PipelineExecutor& PipelineExecutor::Instance() {
    static PipelineExecutor executor;
    return executor;
}

void PipelineExecutor::Add(std::shared_ptr<Pipeline> pipeline) {
    if (pipeline->status != PipelineStatus::None)
        throw Engine::InvalidOperationError("The pipeline is already added to another pipeline executor");
    pipeline->status = PipelineStatus::WaitingToRun;
    state->pipelines.push_back(std::move(pipeline));
    if (std::exchange(state->isRunning, true)) return;
    Engine::Log::Information("Executor: Started.");
    RunNext(state);
}

void PipelineExecutor::RunNext(std::shared_ptr<State> state) {
    if (state->pipelines.empty()) {
        Engine::Log::Information("Executor: Finished.");
        state->isRunning = false;
        return;
    }
    auto pipeline = std::move(state->pipelines.front());
    state->pipelines.pop_front();
    pipeline->ExecuteAsync().OnMain([state](const Engine::Task<PipelineStatus>& ended) {
        if (ended.Error()) Engine::Log::Exception(ended.Error());
        Engine::MainThread::Post([state] { RunNext(state); });
    });
}

}
