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

SubscriptionToken EventAggregator::Add(SubscriptionToken subscriber) {
    std::lock_guard guard(lock);
    if (FindEqual(subscribers, subscriber) == subscribers.end()) subscribers.push_back(subscriber);
    return subscriber;
}

bool EventAggregator::RemoveSubscriber(const SubscriptionToken& token) {
    if (!token) return false;
    std::lock_guard guard(lock);
    auto place = FindEqual(subscribers, token);
    if (place == subscribers.end()) return false;
    subscribers.erase(place);
    return true;
}

int EventAggregator::SubscribersCount() const {
    std::lock_guard guard(lock);
    return static_cast<int>(subscribers.size());
}

Task<> EventAggregator::Publish(std::type_index type, std::shared_ptr<const IEvent> event) {
    std::vector<Task<>> tasks;
    {
        std::lock_guard guard(lock);
        // Copied, since handlers may subscribe and unsubscribe; that counts from the next event on.
        try {
            for (const auto& subscriber : std::vector(subscribers))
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

std::unique_ptr<EventAggregator::Scope> EventAggregator::CreateScope() { return std::make_unique<Scope>(*this); }

int EventAggregator::Scope::SubscribersCount() const {
    std::lock_guard guard(lock);
    return static_cast<int>(tokens.size());
}

SubscriptionToken EventAggregator::Scope::Add(SubscriptionToken subscriber) {
    SubscriptionToken token = aggregator.Add(std::move(subscriber));
    std::lock_guard guard(lock);
    if (FindEqual(tokens, token) == tokens.end()) tokens.push_back(token);
    return token;
}

bool EventAggregator::Scope::RemoveSubscriber(const SubscriptionToken& token) {
    bool isRemoved = aggregator.RemoveSubscriber(token);
    if (!token) return isRemoved;
    std::lock_guard guard(lock);
    if (auto place = FindEqual(tokens, token); place != tokens.end()) tokens.erase(place);
    return isRemoved;
}

void EventAggregator::Scope::Dispose() {
    std::lock_guard guard(lock);
    for (const auto& token : std::exchange(tokens, {})) aggregator.RemoveSubscriber(token);
}

EventAggregator& EventDispatcher::Aggregator() {
    // Never destroyed: the last objects may still end their subscriptions.
    static auto& aggregator = *new EventAggregator;
    return aggregator;
}

}
