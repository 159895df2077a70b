#pragma once

#include <deque>

#include "framework/container/http/HttpClient.h"

namespace Modules::Halvex::Http {

// How a download has ended: a path for a new file, an ETag also for one that hasn't changed.
struct DownloadFileResponse {
    int responseCode = 0;
    std::optional<std::filesystem::path> path;
    std::optional<std::string> eTag;
};

// One file that is wanted. Cancelling it ends its task at once, while a transfer that runs already goes on unheard.
class DownloadFileRequest {
public:
    DownloadFileRequest(std::string url, std::filesystem::path path, std::optional<std::string> eTag = {},
        CancellationToken token = {});
    const std::string& Url() const { return url; }
    const std::filesystem::path& Path() const { return path; }
    const std::optional<std::string>& ETag() const { return eTag; }
    Task<DownloadFileResponse> GetTask() const { return source.GetTask(); }
    // These end the task, the first of them for good.
    void TrySetResult(DownloadFileResponse response) { source.TrySet(std::move(response)); }
    void TrySetCanceled() { source.TryCancel(); }
    void TrySetException(std::exception_ptr error) { source.TrySetError(std::move(error)); }

private:
    std::string url;
    std::filesystem::path path;
    std::optional<std::string> eTag;
    Engine::TaskSource<DownloadFileResponse> source;
};

// Downloads files one after the other, each asked for twice at most.
class DownloadingQueue {
public:
    explicit DownloadingQueue(std::shared_ptr<EngineHttpClient> client) : state(std::make_shared<State>()) {
        state->client = std::move(client);
    }
    void Enqueue(std::shared_ptr<DownloadFileRequest> request);
    // Cancels all downloads of a run; it counts from the next time on that an idle queue begins to work.
    void SetExecutionCancellationToken(CancellationToken token) { state->token = token; }
    bool InProgress() const { return state->inProgress; }

private:
    struct State {
        std::shared_ptr<EngineHttpClient> client;
        std::deque<std::shared_ptr<DownloadFileRequest>> queue;
        CancellationToken token;
        bool inProgress = false;
    };
    static Task<> Execute(std::shared_ptr<State> state);
    std::shared_ptr<State> state;
};

}
