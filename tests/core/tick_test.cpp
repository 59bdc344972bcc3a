/*
 * Checks the per-frame tick list, delayed and repeated calls, and what becomes of errors nobody
 * catches. Time is simulated, so nothing runs until a test steps a frame. Step returns the letters
 * of the tickers called in that frame, which shows who was called and in which order.
 */
#include "base/Async.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "core/time/Rx.h"
#include "core/time/UpdateTickSystem.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;

class Ticker : public base::Object, public ITickable {
public:
    explicit Ticker(std::string name) : _name(std::move(name)) {}
    void Tick() override {
        calls += _name;
        // The action is taken out before it runs, so it happens once even when it throws or sets a
        // new one.
        if (action) std::exchange(action, nullptr)();
    }
    std::function<void()> action;
    // Shared by all tickers, because the order between them is what the tests look at.
    static inline std::string calls;

private:
    std::string _name;
};

class TickTest : public testing::Test {
protected:
    TickTest() { base::Clock::Simulate({}); }
    ~TickTest() override {
        // Calls still waiting would otherwise run in a later test, on variables that are gone.
        Rx::Reset();
        base::Clock::Reset();
    }
    // The letters of those that were called.
    static std::string Step(double seconds = 0.1) {
        Ticker::calls.clear();
        base::Frame::Step(seconds);
        return Ticker::calls;
    }

    std::shared_ptr<UpdateTickSystem> system = std::make_shared<UpdateTickSystem>();
    Ticker a{"a"}, b{"b"}, c{"c"};
};

TEST_F(TickTest, MembersComeAndGoDuringATick) {
    support::ExpectError("no");
    system->Add(&a);
    system->Add(&b);
    // Changes made during a tick count from the next one: b is still called in this frame, and c
    // is not yet.
    a.action = [&] {
        system->Add(&c);
        system->Remove(&b);
    };
    EXPECT_EQ(Step(), "ab");
    EXPECT_EQ(Step(), "ac");
    // Leaving and coming back between two frames keeps a in its old place, so the result is "ac"
    // and not "ca".
    system->Remove(&a);
    system->Add(&a);
    EXPECT_EQ(Step(), "ac") << "coming back cancels the leaving";
    // The error is reported, c still gets its turn, and a remains a member for the frames that
    // follow.
    a.action = [] { throw base::BadCall("no"); };
    EXPECT_EQ(Step(), "ac");
    system->Pause();
    EXPECT_EQ(Step(), "");
    system->Resume();
    {
        // Goes out of scope without being removed, so the system must not call it afterwards.
        Ticker gone("g");
        system->Add(&gone);
        EXPECT_EQ(Step(), "acg");
    }
    system->RemoveAll();
    // Added after RemoveAll but before the next frame, b must not be swept away with the others.
    system->Add(&b);
    EXPECT_EQ(Step(), "b");
}

TEST_F(TickTest, DelayedCallsCanBeKilledOrCompleted) {
    std::string made;
    auto say = [&](const char* what) { return [&made, what] { made += what; }; };
    Rx::Invoke(0.5, say("a"));
    auto killed = Rx::Invoke(0.5, say("b"));
    auto completed = Rx::Invoke(0.5, say("c"));
    auto owner = std::make_unique<Ticker>("x");
    // This call is tied to its owner: once the owner is destroyed it is no longer active, and the
    // step of one second below calls no Tick.
    auto owned = Rx::Invoke(0.5, {owner.get(), &Ticker::Tick});
    Rx::InvokeNextFrame(say("n"));
    // A plain Kill drops the call. With true the call is made at once, which is why "c" is there
    // before any frame.
    killed.Kill();
    completed.Kill(true);
    EXPECT_EQ(made, "c");
    EXPECT_TRUE(owned.IsActive());
    owner.reset();
    EXPECT_FALSE(owned.IsActive() || killed.IsActive() || completed.IsActive());
    Step();
    EXPECT_EQ(made, "cn");
    EXPECT_EQ(Step(1), "");
    EXPECT_EQ(made, "cna");
}

TEST_F(TickTest, RepeatedCallsKeepTheirPace) {
    int count = 0;
    // Declared before the call is made so that the lambda can hold a reference to it and end the
    // repetition from inside.
    DelayedCall call;
    call = Rx::InvokeRepeating(1, 1, [&] {
        if (++count == 10) call.Kill();
    });
    // 26 frames of 0.3 make 7.8 seconds and 7 calls. Counting each second anew from the frame that
    // made the call would need 4 frames, or 1.2 seconds, for each, and give 6.
    for (int i = 0; i < 26; i++) Step(0.3);
    EXPECT_EQ(count, 7) << "7.8 seconds";
    // By 15.6 seconds there would have been 15 calls, but the tenth has killed the repetition.
    for (int i = 0; i < 26; i++) Step(0.3);
    EXPECT_EQ(count, 10);
    EXPECT_FALSE(call.IsActive());
}

TEST_F(TickTest, ASeriesEndsAndAnErrorStopsNobody) {
    support::ExpectError("Rx Exception broken");
    std::string log;
    const int listener = base::ListenToLog([&](const base::LogLine& line) { log += line.text; });
    Rx::Invoke(0, [] { throw base::BadCall("broken"); });
    Rx::InvokeSeries(0.25, 2, [] { Ticker::calls += "s"; });
    std::string story;
    // The dots separate the frames: the series calls in the first two and is over in the last two.
    // The error thrown in the first frame does not hold it up.
    for (int i = 0; i < 4; i++) story += Step(0.25) + ".";
    base::StopListening(listener);
    EXPECT_EQ(story, "s.s...");
    EXPECT_EQ(log, "[General] Rx Exception broken");
}

TEST_F(TickTest, WhoWaitsForARejectedPromiseEndsAndTheLogTells) {
    support::ExpectError("nobody awaited this: refused");
    std::string log;
    const int listener = base::ListenToLog([&](const base::LogLine& line) { log += line.text; });
    {
        base::Promise<int> promise;
        // The future is passed as a parameter, not captured. The coroutine keeps its parameters,
        // while the lambda itself is gone at the end of this statement.
        auto waiting = [](base::Async<int> value) -> base::Async<> { co_await value; }(promise.Future());
        promise.Reject(base::Unavailable("refused"));
        // The waiting coroutine ends within Reject, without a frame. It then leaves the block with
        // its error unread, and the log has to tell of it once the next frame has passed.
        EXPECT_TRUE(waiting.IsDone());
    }
    Step();
    base::StopListening(listener);
    EXPECT_THAT(log, testing::HasSubstr("refused"));
}

}  // namespace
