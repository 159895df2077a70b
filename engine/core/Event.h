#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "engine/core/Callback.h"

namespace Engine {

// The listeners of an event, whatever they are told.
class EventBase {
public:
    EventBase(const EventBase&) = delete;
    EventBase& operator=(const EventBase&) = delete;

    void Clear() { listeners.store(nullptr); }
    bool IsEmpty() const;

protected:
    using List = std::vector<CallbackBase>;

    constexpr EventBase() = default;
    explicit constexpr EventBase(void (*connect)()) : connect(connect) {}
    std::shared_ptr<const List> Listeners() const { return listeners.load(std::memory_order_acquire); }
    void Add(const CallbackBase& listener);
    void Remove(const CallbackBase& listener);

private:
    std::atomic<std::shared_ptr<const List>> listeners;
    std::atomic<void (*)()> connect = nullptr;
};

// Tells its listeners, in the order in which they were added, that something happened. Listeners may be added and taken
// away at any time and from any thread; what changes while the event is raised counts from the next time on.
// An error thrown by a listener stops the rest and reaches whoever raised the event.
// Components listen by Component::Listen, and everybody else by a Listening; both end by themselves.
template <class... Arguments> class Event : public EventBase {
public:
    using Listener = Callback<void(Arguments...)>;

    constexpr Event() = default;
    // Once, when the first listener comes, `connect` joins the event to where its news come from.
    explicit constexpr Event(void (*connect)()) : EventBase(connect) {}

    void operator+=(const Listener& listener) { Add(listener); }
    // Takes away the newest listener that calls the same, if there is one; also what a component listens to.
    void operator-=(const Listener& listener) { Remove(listener); }

    void operator()(Arguments... arguments) const {
        auto current = Listeners();
        if (!current) return;
        static_assert(sizeof(Listener) == sizeof(CallbackBase));
        for (const CallbackBase& listener : *current) static_cast<const Listener&>(listener)(arguments...);
    }
};

// Listens to events as long as it lives, or until it is ended: a member for the time of a level, a local of a routine
// for the time of a lesson.
class Listening {
public:
    // Calls the handler, anything that can be called, whenever the event is raised.
    template <class... Arguments, class Handler> void To(Event<Arguments...>& event, Handler handler) {
        if (!lifetime) lifetime = std::make_unique<Object>();
        event += Callback<void(Arguments...)>(std::move(handler)).While(*lifetime);
    }
    // Doesn't wait for a handler that is at work on another thread: what hears events from there should only hand over,
    // by MainThread::Post.
    void End() { lifetime.reset(); }

private:
    std::unique_ptr<Object> lifetime;
};

template <class Owner> class EventOwner;

// An event that only its owner raises: EventOf<Lantern, float> OnDimmed. Everybody may listen.
template <class Owner, class... Arguments> class EventOf : public Event<Arguments...> {
public:
    using Event<Arguments...>::Event;

private:
    friend Owner;
    friend EventOwner<Owner>;
    using Event<Arguments...>::operator();
};

// An interface whose events are raised by the classes that implement it: class ILamp : public EventOwner<ILamp>.
template <class Owner> class EventOwner : public Interface {
protected:
    template <class... Arguments>
    static void Raise(const EventOf<Owner, Arguments...>& event, std::type_identity_t<Arguments>... arguments) {
        event(arguments...);
    }
};

// Raises the events of a namespace. The header names it, EventOf<struct Raiser, float> OnDimmed, and only the .cpp
// defines it: struct Raiser : EventRaiser<Raiser> {};
template <class Owner> struct EventRaiser : EventOwner<Owner> { using EventOwner<Owner>::Raise; };

}
