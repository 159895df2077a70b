#include "framework/container/EventAggregator.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "framework/container/TypeNameHelper.h"

namespace Modules::Halvex {

namespace {

auto FindEqual(std::vector<SubscriptionToken>& list, const SubscriptionToken& wanted) {
    return std::find_if(
        list.begin(), list.end(), [&](const auto& each) { return each == wanted || each->Equals(*wanted); });
}

// Waits for all handlers' tasks. The event and the handlers live until then, whoever has unsubscribed meanwhile.
Task<> Finish(std::vector<Task<>> tasks, std::shared_ptr<const IEvent>, std::vector<SubscriptionToken>) {
    co_await Engine::WhenAll(std::move(tasks));
}

}

Task<> SubscribersCollection::Complex::Publish(const EventType& type, const IEvent& event) const {
    if (Handles(type)) return type.tell(*subscriber, event);
    Engine::Log::Warning("Failed to pass an event of type '" + TypeNameHelper::GetTypeDisplayName(typeid(event)) +
        "' to subscriber of type '" + TypeNameHelper::GetTypeDisplayName(typeid(*subscriber)) +
        "' because the subscriber doesn't inherit interface IEventSubscriber");
    return {};
}

SubscriptionToken EventAggregator::Subscribers::Add(SubscriptionToken subscriber) {
    std::lock_guard guard(lock);
    if (FindEqual(all, subscriber) == all.end()) all.push_back(subscriber);
    return subscriber;
}

bool EventAggregator::Subscribers::Remove(SubscriptionToken token) {
    if (!token) return false;
    std::unique_lock guard(lock);
    auto place = FindEqual(all, token);
    if (place == all.end()) return false;
    // What ends with the subscriber may come back here, or end the bus.
    SubscriptionToken removed = std::move(*place);
    all.erase(place);
    guard.unlock();
    return true;
}

int EventAggregator::Subscribers::Count() {
    std::lock_guard guard(lock);
    return static_cast<int>(all.size());
}

std::vector<SubscriptionToken> EventAggregator::Subscribers::TakeAll() {
    std::lock_guard guard(lock);
    return std::exchange(all, {});
}

Task<> EventAggregator::Publish(const EventType& type, std::shared_ptr<const IEvent> event) {
    auto bus = subscribers; // a handler may end the aggregator
    std::vector<SubscriptionToken> called;
    std::vector<Task<>> tasks;
    {
        std::lock_guard guard(bus->lock);
        // Copied, since handlers may subscribe and unsubscribe; that counts from the next event on.
        std::copy_if(bus->all.begin(), bus->all.end(), std::back_inserter(called),
            [&](const auto& subscriber) { return subscriber->Handles(type); });
        try {
            for (const auto& subscriber : called)
                if (Task<> task = subscriber->Publish(type, *event)) tasks.push_back(task);
        } catch (...) {
            Finish(std::move(tasks), std::move(event), std::move(called)).Forget(); // those that have begun go on
            throw;
        }
    }
    if (std::all_of(tasks.begin(), tasks.end(), [](const Task<>& task) { return task.HasSucceeded(); }))
        return Task<>::Done();
    return Finish(std::move(tasks), std::move(event), std::move(called));
}

SubscriptionToken EventAggregator::Scope::Add(SubscriptionToken subscriber) {
    return own.Add(bus->Add(std::move(subscriber)));
}

bool EventAggregator::Scope::RemoveSubscriber(SubscriptionToken token) {
    own.Remove(token);
    return bus->Remove(std::move(token));
}

void EventAggregator::Scope::Dispose() {
    auto all = bus; // what ends with a subscriber may end the scope
    for (const auto& token : own.TakeAll()) all->Remove(token);
}

EventAggregator& EventDispatcher::Aggregator() {
    // Never destroyed: the last objects may still end their subscriptions.
    static auto& aggregator = *new EventAggregator;
    return aggregator;
}

}
