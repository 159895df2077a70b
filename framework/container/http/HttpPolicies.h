#pragma once

#include "framework/container/http/HttpClient.h"

namespace Modules::Halvex::Http {

// Sends an operation again while the server answers with an error; the last answer counts. Nobody answering is no
// error.
class BaseRepeater : public IHttpOperation, public std::enable_shared_from_this<BaseRepeater> {
public:
    explicit BaseRepeater(HttpOperation operation) : operation(std::move(operation)) {}
    Task<HttpResponse> SendAsync(CancellationToken token = {}) override { return Repeat(shared_from_this(), token); }
    // How many attempts there are at most; 0 or less means no limit.
    int maxAttempts;

protected:
    // How many milliseconds to wait after so many failed attempts; below 0 it gives up.
    virtual int GetDelayAfter(int attempts) const = 0;

private:
    static Task<HttpResponse> Repeat(std::shared_ptr<BaseRepeater> self, CancellationToken token);
    HttpOperation operation;
};

class UniformRepeater : public BaseRepeater {
public:
    explicit UniformRepeater(HttpOperation operation) : BaseRepeater(std::move(operation)) { maxAttempts = 2; }
    int delay = 1000;

protected:
    int GetDelayAfter(int attempts) const override { return maxAttempts > 0 && attempts >= maxAttempts ? -1 : delay; }
};

class IncrementalRepeater : public BaseRepeater {
public:
    explicit IncrementalRepeater(HttpOperation operation) : BaseRepeater(std::move(operation)) { maxAttempts = 3; }
    int baseDelay = 1000, maxDelay = 0;

protected:
    int GetDelayAfter(int attempts) const override {
        if (maxAttempts > 0 && attempts >= maxAttempts) return -1;
        std::int64_t grown = std::int64_t(baseDelay) * attempts,
                     limit = maxDelay > 0 ? maxDelay : std::numeric_limits<int>::max();
        return static_cast<int>(std::min(grown, limit));
    }
};

// Waits until the device is connected, then sends.
class InternetReachabilityWaiter : public IHttpOperation {
public:
    explicit InternetReachabilityWaiter(HttpOperation operation) : operation(std::move(operation)) {}
    Task<HttpResponse> SendAsync(CancellationToken token = {}) override { return Wait(operation, token); }

private:
    static Task<HttpResponse> Wait(HttpOperation operation, CancellationToken token);
    HttpOperation operation;
};

namespace TaskExtensions {
// A wait that ends after its time or when it is cancelled, either way without an error.
Task<> DelayWithoutException(int millisecondsTimeout, CancellationToken token = {});
Task<> WaitForInternetReachableAsync(CancellationToken token = {});
// Runs the action later on the main thread. Only that thread may ask for it.
void PostToOnEngineThread(std::function<void()> action);
}

}
