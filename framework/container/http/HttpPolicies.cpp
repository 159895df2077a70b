#include "framework/container/http/HttpPolicies.h"

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/Reachability.h"

namespace Modules::Halvex::Http {

Task<HttpResponse> BaseRepeater::Repeat(std::shared_ptr<BaseRepeater> self, CancellationToken token) {
    for (int attempts = 1;; attempts++) {
        Task<HttpResponse> sent = self->operation->SendAsync(token);
        HttpResponse response = co_await sent;
        int delay = response.responseCode < HttpResponseCode::BadRequest ? -1 : self->GetDelayAfter(attempts);
        if (delay < 0) co_return response;
        Engine::Log::Information(
            "[BaseRepeater] Retry to perform operation in " + std::to_string(delay) + " milliseconds.");
        Task<> pause = Engine::Delay(std::chrono::milliseconds(delay), token);
        co_await pause;
    }
}

Task<HttpResponse> InternetReachabilityWaiter::Wait(HttpOperation operation, CancellationToken token) {
    Task<> reachable = TaskExtensions::WaitForInternetReachableAsync(token);
    co_await reachable;
    Task<HttpResponse> sent = operation->SendAsync(token);
    HttpResponse response = co_await sent;
    co_return response;
}

namespace TaskExtensions {

Task<> DelayWithoutException(int millisecondsTimeout, CancellationToken token) {
    try {
        Task<> pause = Engine::Delay(std::chrono::milliseconds(std::max(millisecondsTimeout, 0)), token);
        co_await pause;
    } catch (...) {}
}

Task<> WaitForInternetReachableAsync(CancellationToken token) {
    while (Engine::Reachability::Current() == Engine::NetworkKind::None) {
        Task<> pause = Engine::Delay(std::chrono::milliseconds(1000), token);
        co_await pause;
    }
}

void PostToOnEngineThread(std::function<void()> action) {
    if (!action) return;
    if (!Engine::MainThread::IsCurrent()) {
        const char* message = "Current SynchronizationContext is null.";
        Engine::Log::Error(message);
        throw Engine::NullReferenceError(message);
    }
    Engine::MainThread::Post(std::move(action));
}

}

}
