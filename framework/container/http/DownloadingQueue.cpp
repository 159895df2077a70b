#include "framework/container/http/DownloadingQueue.h"

#include "framework/container/http/HttpPolicies.h"

namespace Modules::Halvex::Http {

DownloadFileRequest::DownloadFileRequest(
    std::string url, std::filesystem::path path, std::optional<std::string> eTag, CancellationToken token)
    : url(std::move(url)), path(std::move(path)), eTag(std::move(eTag)) {
    token.Register([source = source] { source.TryCancel(); });
}

void DownloadingQueue::Enqueue(std::shared_ptr<DownloadFileRequest> request) {
    state->queue.push_back(std::move(request));
    if (!state->inProgress) Execute(state).Forget();
}

Task<> DownloadingQueue::Execute(std::shared_ptr<State> state) {
    state->inProgress = true;
    CancellationToken token = state->token;
    while (!state->queue.empty() && !token.IsCancelled()) {
        auto request = std::move(state->queue.front());
        state->queue.pop_front();
        try {
            auto download = state->client->DownloadFile(request->Url(), request->Path());
            download->IfNonMatch(request->ETag());
            auto repeated = std::make_shared<UniformRepeater>(download);
            HttpResponse response = co_await repeated->SendAsync(token);
            DownloadFileResponse result{response.responseCode, {}, {}};
            if (response.responseCode == HttpResponseCode::Ok) result.path = response.outputPath;
            if (response.responseCode == HttpResponseCode::Ok || response.responseCode == HttpResponseCode::NotModified)
                result.eTag = response.ETag();
            request->TrySetResult(std::move(result));
        } catch (const Engine::CancelledError&) {
            request->TrySetCanceled();
        } catch (...) {
            request->TrySetException(std::current_exception());
        }
    }
    state->inProgress = false; // before others hear of the end and ask for more
    for (const auto& request : std::exchange(state->queue, {})) request->TrySetCanceled();
}

}
