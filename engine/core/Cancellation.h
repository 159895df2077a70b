#pragma once

#include <chrono>
#include <functional>
#include <initializer_list>
#include <memory>

namespace Engine {

class CancellationState;

// Tells work that nobody wants its result any more. A default token never cancels.
class CancellationToken {
public:
    CancellationToken() = default;
    bool IsCancelled() const;
    void ThrowIfCancelled() const;
    // Runs once when cancelled, at once when that has happened already. The answer is for Unregister.
    int Register(std::function<void()> callback) const;
    void Unregister(int registration) const;

private:
    friend class CancellationSource;
    explicit CancellationToken(std::shared_ptr<CancellationState> state) : state(std::move(state)) {}
    std::shared_ptr<CancellationState> state;
};

class CancellationSource {
public:
    CancellationSource();
    // Also cancelled when any of the tokens is.
    explicit CancellationSource(std::initializer_list<CancellationToken> linked);
    CancellationToken Token() const { return CancellationToken(state); }
    void Cancel() const;
    // After a real time; 0 or less means no limit. Several limits hold side by side: the first one cancels.
    void CancelAfter(std::chrono::milliseconds time) const;

private:
    std::shared_ptr<CancellationState> state;
};

}
