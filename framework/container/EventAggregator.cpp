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

// Waits for all handlers' tasks and keeps the event alive for them meanwhile.
Task<> Finish(std::vector<Task<>> tasks, std::shared_ptr<const IEvent>) { co_await Engine::WhenAll(std::move(tasks)); }

}

void SubscribersCollection::WarnOfStranger(const IEvent& event, const std::type_info& subscriber) {
    Engine::Log::Warning("Failed to pass an event of type '" + TypeNameHelper::GetTypeDisplayName(typeid(event)) +
        "' to subscriber of type '" + TypeNameHelper::GetTypeDisplayName(subscriber) +
        "' because the subscriber doesn't inherit interface IEventSubscriber");
}

SubscriptionToken EventAggregator::Subscribers::Add(SubscriptionToken subscriber) {
    std::lock_guard guard(lock);
    if (FindEqual(all, subscriber) == all.end()) all.push_back(subscriber);
    return subscriber;
}

bool EventAggregator::Subscribers::Remove(const SubscriptionToken& token) {
    if (!token) return false;
    std::lock_guard guard(lock);
    auto place = FindEqual(all, token);
    if (place == all.end()) return false;
    all.erase(place);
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

Task<> EventAggregator::Publish(std::type_index type, std::shared_ptr<const IEvent> event) {
    std::vector<Task<>> tasks;
    {
        std::lock_guard guard(subscribers->lock);
        // Copied, since handlers may subscribe and unsubscribe; that counts from the next event on.
        try {
            for (const auto& subscriber : std::vector(subscribers->all))
                if (subscriber->Handles(type))
                    if (Task<> task = subscriber->Publish(type, *event)) tasks.push_back(task);
        } catch (...) {
            Finish(std::move(tasks), std::move(event)).Forget(); // those that have begun go on
            throw;
        }
    }
    if (std::all_of(tasks.begin(), tasks.end(), [](const Task<>& task) { return task.HasSucceeded(); }))
        return Task<>::Done();
    return Finish(std::move(tasks), std::move(event));
}

std::unique_ptr<EventAggregator::Scope> EventAggregator::CreateScope() { return std::make_unique<Scope>(subscribers); }

SubscriptionToken EventAggregator::Scope::Add(SubscriptionToken subscriber) {
    return own.Add(bus->Add(std::move(subscriber)));
}

bool EventAggregator::Scope::RemoveSubscriber(const SubscriptionToken& token) {
    bool isRemoved = bus->Remove(token);
    own.Remove(token);
    return isRemoved;
}

void EventAggregator::Scope::Dispose() {
    for (const auto& token : own.TakeAll()) bus->Remove(token);
}

EventAggregator& EventDispatcher::Aggregator() {
    // Never destroyed: the last objects may still end their subscriptions.
    static auto& aggregator = *new EventAggregator;
    return aggregator;
}

}
