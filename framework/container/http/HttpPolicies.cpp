#include "framework/container/http/HttpPolicies.h"

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/device/Reachability.h"

namespace Modules::Halvex::Http {

Task<HttpResponse> BaseRepeater::Repeat(std::shared_ptr<BaseRepeater> self, CancellationToken token) {
    for (int attempts = 1;; attempts++) {
        HttpResponse response = co_await self->operation->SendAsync(token);
        int delay = response.responseCode < HttpResponseCode::BadRequest ? -1 : self->GetDelayAfter(attempts);
        if (delay < 0) co_return response;
        Engine::Log::Information(
            "[BaseRepeater] Retry to perform operation in " + std::to_string(delay) + " milliseconds.");
        co_await Engine::Delay(std::chrono::milliseconds(delay), token);
    }
}

Task<HttpResponse> InternetReachabilityWaiter::Wait(HttpOperation operation, CancellationToken token) {
    co_await TaskExtensions::WaitForInternetReachableAsync(token);
    co_return co_await operation->SendAsync(token);
}

namespace TaskExtensions {

Task<> DelayWithoutException(int millisecondsTimeout, CancellationToken token) {
    try {
        co_await Engine::Delay(std::chrono::milliseconds(std::max(millisecondsTimeout, 0)), token);
    } catch (...) {}
}

Task<> WaitForInternetReachableAsync(CancellationToken token) {
    while (Engine::Reachability::Current() == Engine::NetworkKind::None)
        co_await Engine::Delay(std::chrono::milliseconds(1000), token);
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
