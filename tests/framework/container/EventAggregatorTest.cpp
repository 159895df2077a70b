#include "framework/container/EventAggregator.h"

#include <gtest/gtest.h>
#include <thread>

using namespace Modules::Halvex;

namespace {

struct Rain : IEvent {
    int drops = 5;
};
struct Storm : Rain {};

struct Villager : IEventSubscriber<Rain> {};

struct Farmer : Villager, IEventSubscriber<Storm> {
    int drops = 0, storms = 0;
    Task<> OnHandleEventAsync(const Rain& rain) override {
        drops += rain.drops;
        return Task<>::Done();
    }
    Task<> OnHandleEventAsync(const Storm&) override {
        storms++;
        return Task<>::Done();
    }
};

TEST(EventAggregatorTest, EventsReachExactlyTheirType) {
    EventAggregator bus;
    auto farmer = std::make_shared<Farmer>();
    auto token = bus.AddSubscriber<Rain>(farmer);
    EXPECT_EQ(bus.SubscribersCount(), 1);
    EXPECT_TRUE(bus.RemoveSubscriber(bus.AddSubscriber<Rain>(farmer)));
    EXPECT_FALSE(bus.RemoveSubscriber(token));
    bus.AddObject(farmer);
    bus.PublishEventAsync(Rain()).Result();
    bus.PublishEventAsync(Storm()).Result();
    EXPECT_EQ(farmer->drops, 5);
    EXPECT_EQ(farmer->storms, 1);
    // It stays the same object, however it is seen.
    std::shared_ptr<Villager> villager = farmer;
    bus.AddObject(villager);
    EXPECT_EQ(bus.SubscribersCount(), 1);
    EXPECT_TRUE(bus.RemoveObject(villager));
    EXPECT_FALSE(bus.RemoveObject(farmer));
}

TEST(EventAggregatorTest, WaitsForEveryHandlerAndPassesTheirErrorsOn) {
    EventAggregator bus;
    Engine::TaskSource<> slow;
    int heard = 0;
    SubscriptionToken later;
    bus.AddSubscriber<Rain>(EventHandler<Rain>([&](const Rain&) {
        bus.RemoveSubscriber(later);
        return slow.GetTask();
    }));
    later = bus.AddSubscriber<Rain>(EventHandler<Rain>([&](const Rain&) {
        heard++;
        return Task<>::Done();
    }));
    Task<> published = bus.PublishEventAsync(Rain());
    EXPECT_EQ(heard, 1); // taken away by the first one, but only for the next event
    EXPECT_FALSE(published.IsDone());
    slow.TrySetError(std::make_exception_ptr(std::runtime_error("flood")));
    EXPECT_THROW(published.Result(), Engine::AggregateError);
    bus.PublishEventAsync(Rain()).OnMain([](const Task<>&) {});
    EXPECT_EQ(heard, 1);
}

TEST(EventAggregatorTest, ASubscriberThatIsDroppedMeanwhileLivesUntilItHasHeard) {
    EventAggregator bus;
    auto farmer = std::make_shared<Farmer>();
    std::weak_ptr weak = farmer;
    int drops = 0;
    bus.AddSubscriber<Rain>(EventHandler<Rain>([&](const Rain&) {
        if (farmer) bus.RemoveObject(std::exchange(farmer, nullptr));
        return Task<>::Done();
    }));
    bus.AddObject(farmer);
    struct Well : IEventSubscriber<Rain> {
        Well(std::weak_ptr<Farmer> farmer, int& drops) : farmer(farmer), drops(drops) {}
        std::weak_ptr<Farmer> farmer;
        int& drops;
        Task<> OnHandleEventAsync(const Rain&) override {
            if (auto live = farmer.lock()) drops = live->drops;
            return Task<>::Done();
        }
    };
    bus.AddSubscriber<Rain>(std::make_shared<Well>(weak, drops));
    bus.PublishEventAsync(Rain()).Result();
    EXPECT_EQ(drops, 5);
    EXPECT_TRUE(weak.expired());
}

struct Letter : IEvent {
    std::string text = "It will rain until the day after tomorrow.";
};
Task<> ReadLater(const Letter& letter, Task<> wait, std::string& text) {
    co_await wait;
    text = letter.text;
}

TEST(EventAggregatorTest, AnEventLivesAsLongAsItsHandlersNeedIt) {
    EventAggregator bus;
    Engine::TaskSource<> evening;
    std::string text;
    bus.AddSubscriber<Letter>(
        EventHandler<Letter>([&](const Letter& letter) { return ReadLater(letter, evening.GetTask(), text); }));
    bus.PublishEventAsync(Letter()).Forget();
    evening.TrySet();
    EXPECT_EQ(text, Letter().text);
}

TEST(EventAggregatorTest, AHandlerThatFailsLeavesTheEventToThoseBeforeIt) {
    EventAggregator bus;
    Engine::TaskSource<> evening;
    std::string text;
    bus.AddSubscriber<Letter>(
        EventHandler<Letter>([&](const Letter& letter) { return ReadLater(letter, evening.GetTask(), text); }));
    bus.AddSubscriber<Letter>(EventHandler<Letter>([](const Letter&) -> Task<> { throw std::runtime_error("wet"); }));
    EXPECT_THROW(bus.PublishEventAsync(Letter()), std::runtime_error);
    evening.TrySet();
    EXPECT_EQ(text, Letter().text);
}

TEST(EventAggregatorTest, WhoeverWaitsKeepsWhatHeNeedsThoughHisSubscriptionAndTheBusHaveEnded) {
    auto bus = std::make_unique<EventAggregator>();
    Engine::TaskSource<> evening;
    auto pail = std::make_shared<int>(0);
    std::weak_ptr watched = pail;
    bus->AddSubscriber<Rain>(EventHandler<Rain>([&evening, pail = std::move(pail)](const Rain& rain) -> Task<> {
        Task<> wait = evening.GetTask();
        co_await wait;
        *pail += rain.drops;
    }));
    bus->AddSubscriber<Rain>(EventHandler<Rain>([&](const Rain&) {
        bus.reset();
        return Task<>::Done();
    }));
    Task<> published = bus->PublishEventAsync(Rain());
    ASSERT_FALSE(watched.expired());
    evening.TrySet();
    EXPECT_TRUE(published.HasSucceeded());
    EXPECT_TRUE(watched.expired());
}

TEST(EventAggregatorTest, WhatEndsWithASubscriptionMayEndOthers) {
    EventAggregator bus;
    struct Family : IEventSubscriber<Rain> {
        EventAggregator& bus;
        std::vector<SubscriptionToken> others;
        explicit Family(EventAggregator& bus) : bus(bus) {}
        ~Family() override {
            for (const auto& other : others) bus.RemoveSubscriber(other);
        }
        Task<> OnHandleEventAsync(const Rain&) override { return Task<>::Done(); }
    };
    auto parent = std::make_shared<Family>(bus);
    SubscriptionToken token = bus.AddSubscriber<Rain>(parent);
    for (int i = 0; i < 3; i++) parent->others.push_back(bus.AddSubscriber<Rain>(std::make_shared<Family>(bus)));
    SubscriptionToken stranger = bus.AddSubscriber<Rain>(std::make_shared<Family>(bus));
    parent.reset();
    EXPECT_TRUE(bus.RemoveSubscriber(std::exchange(token, nullptr)));
    EXPECT_EQ(bus.SubscribersCount(), 1);
    EXPECT_TRUE(bus.RemoveSubscriber(stranger));
}

struct Hail : Rain {
    std::string size = "as large as the eggs of a pigeon";
};

TEST(EventAggregatorTest, AnEventIsWholeWhateverItIsPublishedAs) {
    EventAggregator bus;
    std::string size;
    bus.AddSubscriber<Rain>(EventHandler<Rain>([&](const Rain& rain) {
        if (auto hail = dynamic_cast<const Hail*>(&rain)) size += hail->size[0];
        return Task<>::Done();
    }));
    Hail hail;
    bus.PublishEventAsync<Rain>(hail).Result();
    bus.PublishEventAsync(std::shared_ptr<const Rain>(std::make_shared<Hail>())).Result();
    EXPECT_EQ(size, "aa");
    // Nobody can copy it whole from here.
    const Rain& seen = hail;
    EXPECT_THROW(bus.PublishEventAsync(seen), Engine::ArgumentError);
    EXPECT_TRUE(bus.PublishEventAsync(std::shared_ptr<Rain>()).HasSucceeded());
    EXPECT_EQ(size, "aa");
}

TEST(EventAggregatorTest, AScopeEndsItsOwnSubscriptions) {
    EventAggregator bus;
    int heard = 0;
    EventHandler<Rain> handler([&](const Rain&) {
        heard++;
        return Task<>::Done();
    });
    EventHandler<Rain> other([&](const Rain&) {
        heard += 10;
        return Task<>::Done();
    });
    bus.AddSubscriber<Rain>(other);
    {
        auto scope = bus.CreateScope();
        scope->AddSubscriber(handler);
        auto farmer = std::make_shared<Farmer>();
        scope->AddObject(farmer);
        EXPECT_TRUE(scope->RemoveObject(farmer));
        EXPECT_EQ(scope->SubscribersCount(), 1);
        bus.PublishEventAsync(Rain()).Result();
    }
    bus.PublishEventAsync(Rain()).Result();
    EXPECT_EQ(heard, 21);
}

TEST(EventAggregatorTest, AScopeMayEndWhileAHandlerSubscribesAndAfterTheBus) {
    auto bus = std::make_unique<EventAggregator>();
    auto scope = bus->CreateScope();
    EventHandler<Storm> late([](const Storm&) { return Task<>::Done(); });
    std::thread ending;
    bus->AddSubscriber<Rain>(EventHandler<Rain>([&](const Rain&) {
        ending = std::thread([&] { scope->Dispose(); });
        // Long enough for the other thread to come to the bus, which is busy with this event.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        scope->AddSubscriber(late);
        return Task<>::Done();
    }));
    scope->AddObject(std::make_shared<Farmer>());
    bus->PublishEventAsync(Rain()).Result();
    ending.join();
    bus.reset();
    scope->AddSubscriber(late);
    EXPECT_EQ(scope->SubscribersCount(), 1);
    scope.reset();
}

TEST(EventDispatcherTest, EachSubscriptionCountsByItself) {
    int heard = 0;
    std::function<void(const Rain&)> callback = [&](const Rain&) { heard++; };
    auto first = EventDispatcher::Subscribe<Rain>(callback), second = EventDispatcher::Subscribe<Rain>(callback);
    EventDispatcher::Dispatch(Rain());
    EXPECT_EQ(heard, 2);
    EventDispatcher::Unsubscribe(first);
    EventDispatcher::Dispatch(Rain());
    EXPECT_EQ(heard, 3);
    EventDispatcher::Unsubscribe(second);
    auto later = EventDispatcher::Subscribe<Rain>([&](const Rain&) {
        heard += 10;
        return Task<>::Done();
    });
    EventDispatcher::Dispatch(Rain());
    EXPECT_EQ(heard, 13);
    EventDispatcher::Unsubscribe(later);
}

}
