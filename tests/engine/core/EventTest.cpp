/*
 * Checks how events call their listeners, how listeners leave, and what Ref says about an object
 * that has been destroyed. Street writes down each call it gets, so one string shows order and
 * count. Listeners are removed by naming the same target and method again, through a Listening
 * that ends, or by the death of their target.
 */
#include "engine/core/Event.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

using namespace Engine;

namespace {

struct Street : Object {
    std::string heard;
    Event<int>* source = nullptr;
    void First(int value) { heard += "first" + std::to_string(value) + " "; }
    void Second(int) { heard += "second "; }
    std::size_t Count(int) { return (heard += "counted ").size(); }
    // Changes the event from within one of its own calls; source must be set before.
    void LeaveAndJoin(int) {
        *source -= Bind(this, &Street::Second);
        *source += Bind(this, &Street::First);
        heard += "changed ";
    }
};

TEST(EventTest, CallsInOrderAndRemovesByTargetAndMethod) {
    Event<int> event;
    Street street, other;
    event += Bind(&street, &Street::First);
    event += Bind(&street, &Street::Second);
    event += Bind(&other, &Street::First);
    event -= Bind(&other, &Street::Second); // never added
    event(1);
    event -= Bind(&street, &Street::First);
    event(2);
    EXPECT_EQ(street.heard, "first1 second second ");
    EXPECT_EQ(other.heard, "first1 first2 ");
}

TEST(EventTest, ChangesWhileRaisedCountFromTheNextTime) {
    Event<int> event;
    Street street;
    street.source = &event;
    event += Bind(&street, &Street::LeaveAndJoin);
    event += Bind(&street, &Street::Second);
    // Second has just been removed but is still called, and First has to wait. In the next round
    // Second is gone and First, added in the first round, is called once; the one added during
    // that round doesn't count yet.
    event(1);
    EXPECT_EQ(street.heard, "changed second ");
    street.heard.clear();
    event(2);
    EXPECT_EQ(street.heard, "changed first2 ");
}

TEST(EventTest, AnErrorStopsTheRestAndReachesTheRaiser) {
    Event<> event;
    int calls = 0;
    event += [&] { calls++; };
    event += [] { throw InvalidOperationError("no"); };
    event += [&] { calls++; };
    EXPECT_THROW(event(), InvalidOperationError);
    // The first listener ran, the second threw, the third wasn't reached.
    EXPECT_EQ(calls, 1);
}

TEST(EventTest, AListenerWhoseMemoryHasGoneIsSkipped) {
    Event<int> event;
    Listening level;
    {
        Street gone;
        event += Bind(&gone, &Street::First);
        level.To(event, Bind(&gone, &Street::First));
    }
    // The target is gone at the end of the block, and both listeners with it, although level still
    // exists.
    EXPECT_TRUE(event.IsEmpty());
    event(1);
}

TEST(EventTest, WhoAnswersSomethingMayListenToo) {
    Event<int> event;
    Street street;
    int heard = 0;
    // Results of listeners are dropped; the braces below build the same kind of listener without
    // Bind.
    event += [&](int value) { return heard += value; };
    event += Bind(&street, &Street::Count);
    event += {&street, &Street::Count};
    event(2);
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(street.heard, "counted counted ");
}

TEST(EventTest, AListeningHearsUntilItEnds) {
    Event<int> event;
    Street street;
    int heard = 0;
    Listening level;
    {
        Listening lesson;
        lesson.To(event, [&](int value) {
            heard += value;
            level.End();
        });
        level.To(event, Bind(&street, &Street::First));
        // The lesson was added first, so it ends level before the street's turn comes. A Listening
        // that has ended can be used again, as the next line does.
        event(1); // ended by the first listener, the second one hears nothing more
        level.To(event, Bind(&street, &Street::First));
    }
    // The lesson ended with its block, so heard stays at 1 and only the street is called.
    event(2);
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(street.heard, "first2 ");
}

TEST(RefTest, NoticesDestruction) {
    Ref<Street> handle;
    EXPECT_TRUE(handle.IsEmpty());
    EXPECT_THROW(handle->First(1), NullReferenceError);
    {
        Street street;
        handle = &street;
        Ref<Object> base = handle;
        EXPECT_TRUE(handle);
        EXPECT_EQ(base, handle);
        EXPECT_EQ(base.As<Street>().Get(), &street);
    }
    EXPECT_FALSE(handle);
    // Empty means that nothing was ever assigned; a handle to a destroyed object is false without
    // being empty.
    EXPECT_FALSE(handle.IsEmpty());
    Street next; // may take the same slot, never the same number
    EXPECT_FALSE(handle);
    EXPECT_THROW(handle->First(1), NullReferenceError);
}

struct Side {
    virtual ~Side() = default;
    int rung = 0;
};
struct Bell : Object {
    void Ring(int) { rung++; }
    void ListenTo(Event<int>& event) { event += Bind(this, &Bell::Ring); }
    int rung = 0;
};
// Two bases with data of their own: the Bell part lies beside the Side part, so a pointer to it
// need not equal the pointer to the whole tower.
struct Tower : Side, Bell {};

TEST(EventTest, AMethodIsTheSameThroughEveryClassOfItsTarget) {
    Event<int> event;
    Tower tower;
    tower.ListenTo(event);
    // Added through a Bell pointer and removed through a Tower pointer; both must count as the
    // same target and method.
    event -= Bind(&tower, &Tower::Ring);
    EXPECT_TRUE(event.IsEmpty());
}

}
