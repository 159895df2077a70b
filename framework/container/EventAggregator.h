#pragma once

#include <memory>
#include <mutex>
#include <typeindex>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Task.h"

namespace Modules::Halvex {

using Engine::Task;

// What every event derives from. An event reaches those who subscribed to exactly the type it is published as.
struct IEvent : Engine::Interface {};

// What takes events, of one type or of many.
class EventReceiver {
public:
    virtual ~EventReceiver() = default;
};
template <class T> class IEventSubscriber : public virtual EventReceiver {
public:
    virtual Task<> OnHandleEventAsync(const T& event) = 0;
};

// As what an event is published, and how an object that takes many types gets it.
struct EventType {
    std::type_index index;
    bool (*isTakenBy)(const EventReceiver& object);
    Task<> (*tell)(EventReceiver& object, const IEvent& event);

    template <class T> static EventType Of() {
        return {typeid(T),
            [](const EventReceiver& object) { return dynamic_cast<const IEventSubscriber<T>*>(&object) != nullptr; },
            [](EventReceiver& object, const IEvent& event) {
                return dynamic_cast<IEventSubscriber<T>&>(object).OnHandleEventAsync(static_cast<const T&>(event));
            }};
    }
};

// One subscription; also the token that ends it.
class SubscriberDescriptor {
public:
    virtual ~SubscriberDescriptor() = default;
    // A handler's task, or nothing when it doesn't want events of this type.
    virtual Task<> Publish(const EventType& type, const IEvent& event) const = 0;
    virtual bool Handles(const EventType& type) const = 0;
    virtual bool Equals(const SubscriberDescriptor& other) const = 0;
};
using SubscriptionToken = std::shared_ptr<const SubscriberDescriptor>;

template <class T> using EventHandler = Engine::Callback<Task<>(const T&)>;

// Where subscriptions are made and ended. A subscriber lives at least as long as its subscription. The same one is kept
// once; an empty one is answered with an empty token.
class SubscribersCollection {
public:
    virtual ~SubscribersCollection() = default;
    template <class T> SubscriptionToken AddSubscriber(std::shared_ptr<IEventSubscriber<T>> subscriber) {
        return subscriber ? Add(std::make_shared<Simple<T>>(std::move(subscriber))) : nullptr;
    }
    template <class T> SubscriptionToken AddSubscriber(EventHandler<T> handler) {
        return handler ? Add(std::make_shared<Function<T>>(std::move(handler))) : nullptr;
    }
    // An object that hears of every type it subscribes to.
    SubscriptionToken AddObject(std::shared_ptr<EventReceiver> subscriber) {
        return subscriber ? Add(std::make_shared<Complex>(std::move(subscriber))) : nullptr;
    }

    // Ends a subscription; false when there is none.
    virtual bool RemoveSubscriber(SubscriptionToken token) = 0;
    template <class T> bool RemoveSubscriber(std::shared_ptr<IEventSubscriber<T>> subscriber) {
        return subscriber && RemoveSubscriber(std::make_shared<Simple<T>>(std::move(subscriber)));
    }
    template <class T> bool RemoveSubscriber(EventHandler<T> handler) {
        return handler && RemoveSubscriber(std::make_shared<Function<T>>(std::move(handler)));
    }
    bool RemoveObject(std::shared_ptr<EventReceiver> subscriber) {
        return subscriber && RemoveSubscriber(std::make_shared<Complex>(std::move(subscriber)));
    }
    virtual int SubscribersCount() const = 0;

protected:
    virtual SubscriptionToken Add(SubscriptionToken subscriber) = 0;

private:
    template <class T> struct Simple final : SubscriberDescriptor {
        explicit Simple(std::shared_ptr<IEventSubscriber<T>> subscriber) : subscriber(std::move(subscriber)) {}
        bool Handles(const EventType& type) const override { return type.index == typeid(T); }
        Task<> Publish(const EventType&, const IEvent& event) const override {
            return subscriber->OnHandleEventAsync(static_cast<const T&>(event));
        }
        bool Equals(const SubscriberDescriptor& other) const override {
            auto* same = dynamic_cast<const Simple*>(&other);
            return same && same->subscriber == subscriber;
        }
        std::shared_ptr<IEventSubscriber<T>> subscriber;
    };
    template <class T> struct Function final : SubscriberDescriptor {
        explicit Function(EventHandler<T> handler) : handler(std::move(handler)) {}
        bool Handles(const EventType& type) const override { return type.index == typeid(T); }
        Task<> Publish(const EventType&, const IEvent& event) const override {
            return handler(static_cast<const T&>(event));
        }
        bool Equals(const SubscriberDescriptor& other) const override {
            auto* same = dynamic_cast<const Function*>(&other);
            return same && same->handler == handler;
        }
        EventHandler<T> handler;
    };
    struct Complex final : SubscriberDescriptor {
        explicit Complex(std::shared_ptr<EventReceiver> subscriber) : subscriber(std::move(subscriber)) {}
        bool Handles(const EventType& type) const override { return type.isTakenBy(*subscriber); }
        Task<> Publish(const EventType& type, const IEvent& event) const override;
        bool Equals(const SubscriberDescriptor& other) const override {
            auto* same = dynamic_cast<const Complex*>(&other);
            return same && same->subscriber == subscriber;
        }
        std::shared_ptr<EventReceiver> subscriber;
    };
};

// Delivers events to subscribers by their type.
class EventAggregator : public SubscribersCollection {
public:
    class Scope;
    ~EventAggregator() override { subscribers->TakeAll(); }

    using SubscribersCollection::RemoveSubscriber;
    bool RemoveSubscriber(SubscriptionToken token) override { return subscribers->Remove(std::move(token)); }
    int SubscribersCount() const override { return subscribers->Count(); }

    // Ends when every handler's task has ended, with all their errors; the handlers may use the event until then. An
    // error thrown while they are started stops the rest and reaches the publisher. They start under the bus's lock, on
    // this thread. An event is published as its own type or as the base that is named.
    template <class T = void, class Event>
    requires std::is_base_of_v<IEvent, std::remove_cvref_t<Event>> Task<> PublishEventAsync(Event&& event) {
        using Own = std::remove_cvref_t<Event>;
        using Named = std::conditional_t<std::is_void_v<T>, Own, T>;
        if (typeid(event) != typeid(Own)) throw Engine::ArgumentError("Only a part of the event would be copied.");
        return PublishEventAsync(std::shared_ptr<const Named>(std::make_shared<const Own>(std::forward<Event>(event))));
    }
    // The same for one that is known only by its base. Without an event nobody is called.
    template <class T> Task<> PublishEventAsync(std::shared_ptr<T> event) {
        return event ? Publish(EventType::Of<std::remove_const_t<T>>(), std::move(event)) : Task<>::Done();
    }

    // Makes a second way to the same bus; all subscriptions that were made through it end together.
    std::unique_ptr<Scope> CreateScope() { return std::make_unique<Scope>(subscribers); }

private:
    // Outlives the bus while there are scopes.
    struct Subscribers {
        SubscriptionToken Add(SubscriptionToken subscriber);
        bool Remove(SubscriptionToken token);
        int Count();
        std::vector<SubscriptionToken> TakeAll();

        std::recursive_mutex lock;
        std::vector<SubscriptionToken> all;
    };

    SubscriptionToken Add(SubscriptionToken subscriber) override { return subscribers->Add(std::move(subscriber)); }
    Task<> Publish(const EventType& type, std::shared_ptr<const IEvent> event);

    const std::shared_ptr<Subscribers> subscribers = std::make_shared<Subscribers>();
};

class EventAggregator::Scope : public SubscribersCollection {
public:
    explicit Scope(std::shared_ptr<Subscribers> bus) : bus(std::move(bus)) {}
    ~Scope() override { Dispose(); }

    using SubscribersCollection::RemoveSubscriber;
    bool RemoveSubscriber(SubscriptionToken token) override;
    int SubscribersCount() const override { return own.Count(); }
    // Ends all subscriptions that were made through it. It may be used again afterwards.
    void Dispose();

private:
    SubscriptionToken Add(SubscriptionToken subscriber) override;

    // Their locks are never held together by a scope: a handler, which holds the bus's, may subscribe through it.
    const std::shared_ptr<Subscribers> bus;
    mutable Subscribers own;
};

// The one bus of the whole program.
namespace EventDispatcher {

EventAggregator& Aggregator();

// Each call makes a subscription of its own, also for the same callback; only the token ends it.
template <class T, class Function>
requires std::is_void_v<std::invoke_result_t<Function&, const T&>> SubscriptionToken Subscribe(Function callback) {
    return Aggregator().AddSubscriber<T>(EventHandler<T>([callback = std::move(callback)](const T& event) mutable {
        callback(event);
        return Task<>::Done();
    }));
}
// The same for handlers that answer a task, for which the publisher can wait.
template <class T> SubscriptionToken Subscribe(EventHandler<T> handler) {
    return Aggregator().AddSubscriber<T>(std::move(handler));
}
inline void Unsubscribe(SubscriptionToken token) { Aggregator().RemoveSubscriber(std::move(token)); }
template <class T = void, class Event> void Dispatch(Event&& event) {
    Aggregator().PublishEventAsync<T>(std::forward<Event>(event)).Forget();
}

}

}
