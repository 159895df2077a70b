/*
 * Carries a request to stop from a source to its tokens; both hold the same CancellationState.
 * Cancelling sets a flag that is never cleared and hands the waiting callbacks to Log::Guard in
 * the order they were registered. The mutex covers the flag and the list but is released before a
 * callback runs, so a callback may use the same state without locking itself out.
 */
#include "engine/core/Cancellation.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"

namespace Engine {

class CancellationState {
public:
    bool IsCancelled() const {
        std::lock_guard guard(lock);
        return isCancelled;
    }

    int Register(std::function<void()> callback) {
        {
            std::lock_guard guard(lock);
            if (!isCancelled) {
                // Numbers start at 1, so the 0 returned for a callback that isn't kept matches no
                // entry in Unregister.
                callbacks.emplace_back(++lastRegistration, std::move(callback));
                return lastRegistration;
            }
        }
        callback();
        return 0;
    }

    void Unregister(int registration) {
        std::lock_guard guard(lock);
        std::erase_if(callbacks, [&](const auto& entry) { return entry.first == registration; });
    }

    void Cancel() {
        std::vector<std::pair<int, std::function<void()>>> due;
        {
            std::lock_guard guard(lock);
            if (std::exchange(isCancelled, true)) return;
            // Once the list is taken over, Unregister finds nothing in it: a callback may still
            // run after that call.
            due.swap(callbacks);
        }
        for (const auto& [registration, callback] : due) Log::Guard(callback, "cancellation");
    }

private:
    mutable std::mutex lock;
    bool isCancelled = false;
    int lastRegistration = 0;
    std::vector<std::pair<int, std::function<void()>>> callbacks;
};

bool CancellationToken::IsCancelled() const { return state && state->IsCancelled(); }
void CancellationToken::ThrowIfCancelled() const {
    if (IsCancelled()) throw CancelledError("The operation was canceled.");
}
int CancellationToken::Register(std::function<void()> callback) const {
    return state ? state->Register(std::move(callback)) : 0;
}
void CancellationToken::Unregister(int registration) const {
    if (state) state->Unregister(registration);
}

CancellationSource::CancellationSource() : state(std::make_shared<CancellationState>()) {}
CancellationSource::CancellationSource(std::initializer_list<CancellationToken> linked) : CancellationSource() {
    // The weak pointer keeps a long-lived token from holding on to this state. A token cancelled
    // earlier calls back at once, so the delegated constructor has to make the state first.
    for (const CancellationToken& token : linked)
        token.Register([weak = std::weak_ptr(state)] {
            if (auto target = weak.lock()) target->Cancel();
        });
}
void CancellationSource::Cancel() const { state->Cancel(); }
void CancellationSource::CancelAfter(std::chrono::milliseconds time) const {
    if (time.count() <= 0) return;
    Workers::After(time, [weak = std::weak_ptr(state)] {
        if (auto target = weak.lock()) target->Cancel();
    });
}

}
