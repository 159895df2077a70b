/*
 * Keeps the listeners in a shared list that is not changed once it is published, so a raise can
 * walk its own snapshot while other threads add and remove. Both of these copy the list, change
 * the copy and swap it in, and start over from the current list when another thread was faster.
 */
#include "engine/core/Event.h"

#include <algorithm>

namespace Engine {

bool EventBase::IsEmpty() const {
    auto current = Listeners();
    return !current ||
        std::none_of(current->begin(), current->end(), [](auto& listener) { return listener.HasMemory(); });
}

void EventBase::Add(const CallbackBase& listener) {
    if (!listener) return;
    if (auto once = connect.exchange(nullptr)) once();
    auto before = listeners.load();
    std::shared_ptr<const List> next;
    do {
        auto after = std::make_shared<List>(before ? *before : List());
        std::erase_if(*after, [](const CallbackBase& old) { return !old.HasMemory(); });
        after->push_back(listener);
        next = std::move(after);
    } while (!listeners.compare_exchange_weak(before, next));
}

void EventBase::Remove(const CallbackBase& listener) {
    auto before = listeners.load();
    std::shared_ptr<const List> next;
    do {
        if (!before) return;
        auto found = std::find_if(
            before->rbegin(), before->rend(), [&](const auto& each) { return each.CallsTheSame(listener); });
        if (found == before->rend()) return;
        auto after = std::make_shared<List>(*before);
        // With three listeners and the newest one matching, rend minus found is 3, so the one at
        // place 2 goes.
        after->erase(after->begin() + (before->rend() - found - 1));
        next = after->empty() ? nullptr : std::move(after);
    } while (!listeners.compare_exchange_weak(before, next));
}

}
