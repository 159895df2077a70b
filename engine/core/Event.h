#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "engine/core/Callback.h"

namespace Engine {

// Tells its listeners, in the order in which they were added, that something happened. Listeners may be added and taken
// away at any time and from any thread; what changes while the event is raised counts from the next time on.
// An error thrown by a listener stops the rest and reaches whoever raised the event.
template <class... Arguments> class Event {
public:
    using Listener = Callback<void(Arguments...)>;

    constexpr Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    void operator+=(const Listener& listener) {
        if (!listener) return;
        Change([&](List& list) {
            list.push_back(listener);
            return true;
        });
    }

    // Takes away the newest equal listener, if there is one.
    void operator-=(const Listener& listener) {
        Change([&](List& list) {
            for (auto place = list.rbegin(); place != list.rend(); ++place)
                if (*place == listener) return list.erase(std::next(place).base()), true;
            return false;
        });
    }

    void operator()(Arguments... arguments) const {
        auto current = listeners.load(std::memory_order_acquire);
        if (!current) return;
        for (const Listener& listener : *current) listener(arguments...);
    }

    void Clear() { listeners.store(nullptr); }
    bool IsEmpty() const { return !listeners.load(); }

private:
    using List = std::vector<Listener>;

    template <class Edit> void Change(Edit edit) {
        auto before = listeners.load();
        for (;;) {
            auto after = std::make_shared<List>(before ? *before : List());
            if (!edit(*after)) return;
            std::shared_ptr<const List> next = after->empty() ? nullptr : std::move(after);
            if (listeners.compare_exchange_weak(before, std::move(next))) return;
        }
    }

    std::atomic<std::shared_ptr<const List>> listeners;
};

}
