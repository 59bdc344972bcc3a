/*
 * Checks references that empty themselves when their object is destroyed, and events whose
 * handlers may belong to such objects. The listeners record what they hear, and the tests compare
 * these records after raising an event. Much of it is about change at a bad moment: handlers
 * added, removed or destroyed while the event is being raised.
 */
#include "base/Event.h"
#include "support/ExpectedErrors.h"

#include <gtest/gtest.h>

namespace {

using base::Delegate;
using base::Event;
using base::Object;
using base::Ref;

// Not an `Object` itself: a `Ref<Named>` has to learn of the end of its object from the
// `Ref<Listener>` it is made from.
struct Named {
    virtual ~Named() = default;
    virtual std::string Name() const = 0;
};

struct Listener : Object, Named {
    std::string Name() const override { return "listener"; }
    virtual void Hear(int value) { heard.push_back(value); }
    void HearTwice(int value) { heard.insert(heard.end(), 2, value); }
    std::vector<int> heard;
};
struct LoudListener : Listener {
    void Hear(int value) override { heard.push_back(value * 10); }
};

TEST(Ref, EmptiesWhenItsObjectGoes) {
    auto object = std::make_unique<Listener>();
    Ref<Listener> ref = object.get();
    Ref<Named> byInterface = ref;
    Ref<Named> moved = std::move(byInterface);
    EXPECT_EQ(moved->Name(), "listener");
    EXPECT_EQ(ref, object.get());
    object.reset();
    EXPECT_FALSE(ref);
    EXPECT_EQ(moved, nullptr);
    EXPECT_THROW(moved->Name(), base::BadCall);
    EXPECT_THROW(Ref<Listener>()->Name(), base::BadCall);
}

TEST(Event, HoldsAHandlerOnceAndForgetsTheDead) {
    Event<int> event;
    LoudListener a;
    auto b = std::make_unique<Listener>();
    event.Add(&a, &Listener::Hear);  // a virtual method, named by the base class
    event.Add(&a, &Listener::Hear);
    event.Add(b.get(), &Listener::HearTwice);
    for (const int64_t factor : {-1, -1, -2}) {  // owned by b; the second does what the first does
        event.Add(b.get(), [heard = &a.heard, factor](int value) { heard->push_back(int(value * factor)); });
    }
    // `a` hears 10 from its override, then -1 and -2 from the lambdas; equal captures make the
    // second lambda a repeat of the first. `b` hears 1 twice from a single handler.
    event(1);
    EXPECT_EQ(a.heard, (std::vector{10, -1, -2}));
    EXPECT_EQ(b->heard, (std::vector{1, 1}));
    b.reset();
    event(2);
    EXPECT_EQ(a.heard, (std::vector{10, -1, -2, 20}));
    event.Remove(&a, &Listener::Hear);
    EXPECT_TRUE(event.IsEmpty());
    EXPECT_THROW(event.Add((Listener*)nullptr, &Listener::Hear), base::BadCall);
}

TEST(Event, MayBeChangedWhileItIsRaised) {
    auto event = std::make_unique<Event<int>>();
    Listener late, removed;
    std::vector<std::string> order;
    // During the first raise, `late` is added too late to hear it and `removed` goes before its
    // turn. The second raise adds `late` again, but it still hears 2 just once.
    event->Add([&](int) {
        order.push_back("first");
        event->Add(&late, &Listener::Hear);
        event->Remove(&removed, &Listener::Hear);
    });
    event->Add(&removed, &Listener::Hear);
    (*event)(1);
    EXPECT_TRUE(late.heard.empty());
    EXPECT_TRUE(removed.heard.empty());
    (*event)(2);
    EXPECT_EQ(late.heard, std::vector{2});

    event->Clear();
    // The handler destroys the event that is calling it; the one after it must still run.
    event->Add([&](int) { event.reset(); });  // the owner of the event goes while it is raised
    event->Add([&](int) { order.push_back("last"); });
    (*event)(3);
    EXPECT_EQ(order.back(), "last");
}

TEST(Event, GuardedHandlersDoNotStopEachOther) {
    support::ExpectError("broken");
    Event<> event;
    int calls = 0;
    event.Add([] { throw base::BadData("broken"); });
    event.Add([&] { calls++; });
    std::string logged;
    int listener = base::ListenToLog([&](const base::LogLine& line) { logged = line.kind; });
    // Logs the exception of the first handler and goes on to the second, while a plain call lets
    // it out.
    event.Guarded();
    base::StopListening(listener);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(logged, "base::BadData");
    EXPECT_THROW(event(), base::BadData);
}

}  // namespace
