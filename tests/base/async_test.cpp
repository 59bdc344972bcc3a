/*
 * Drives coroutines with hand-stepped frames to check how they start, wait, fail, get cancelled
 * and come back from worker threads. The fixture simulates the clock and gathers logged text;
 * tests start coroutines, move time on with `Step` or `StepUntil`, and then look at results, the
 * order of waking or `Alive::count`. `Outcome` turns the way another coroutine ended into a
 * string. Clock, frame waits and log listeners are shared static state, so the fixture puts them
 * back after a test.
 */
#include "base/Async.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "support/ExpectedErrors.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using namespace base;

class AsyncTest : public testing::Test {
protected:
    AsyncTest() {
        Clock::Reset();
        Clock::Simulate(Moment{});
        _listener = ListenToLog([this](const LogLine& line) { log.emplace_back(line.text); });
    }
    ~AsyncTest() override {
        // The listener writes to `log` through `this`, so it has to go before the members do.
        // Stopped first, it also misses whatever `Frame::Reset()` may log.
        StopListening(_listener);
        Frame::Reset();
        Clock::Reset();
    }
    static void Step(int frames, double seconds = 0.1) {
        for (int i = 0; i < frames; i++) Frame::Step(seconds);
    }
    // Runs up to 5000 frames and sleeps at least a millisecond in each, which gives worker threads
    // real time to finish. The last call of `test` counts a condition met by the final frame; one
    // that is not met ends in false instead of a hang.
    static bool StepUntil(const std::function<bool()>& test) {
        for (int i = 0; i < 5000 && !test(); i++) {
            Frame::Step(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return test();
    }
    std::vector<std::string> log;

private:
    int _listener;
};

Async<int> Add(int a, int b) { co_return a + b; }
Async<int> AddLater(int a, int b) {
    co_await NextFrame();
    co_return co_await Add(a, b);
}
Async<> Fail() {
    co_await NextFrame();
    throw BadData("broken");
}
// Counts how many coroutine frames are alive.
struct Alive {
    static inline int count = 0;
    Alive() { count++; }
    Alive(const Alive&) { count++; }
    ~Alive() { count--; }
};
// Pushes 0 before its first wait and the next number in each later frame, until it is stopped or
// its wait is dropped. `seen` is a bare pointer, so the vector must outlive the coroutine.
Async<> Count(std::vector<int>* seen) {
    Alive alive;
    for (int i = 0;; i++) {
        seen->push_back(i);
        co_await NextFrame();
    }
}
template <class T>
Async<std::string> Outcome(Async<T> other) {
    try {
        co_await other;
    } catch (const Cancelled&) {
        co_return "cancelled";
    } catch (const Error& error) {
        co_return error.what();
    }
    co_return "done";
}

TEST_F(AsyncTest, RunsAtOnceUpToTheFirstRealWait) {
    EXPECT_EQ(Add(1, 2).Get(), 3);
    auto later = AddLater(3, 4);
    EXPECT_THROW(later.Get(), BadCall);
    Step(1);
    EXPECT_EQ(later.Get(), 7);
}

TEST_F(AsyncTest, WaitsEndInTheirTimeButNeverInTheSameFrame) {
    std::string order;
    auto wait = [](FrameWait wait, char mark, std::string* order) -> Async<> {
        co_await wait;
        *order += mark;
    };
    bool open = false;
    // `a` and `d` need just another frame. With frames of 0.1 s, `c` passes 0.25 real seconds in
    // the third one, while `b` gains no game time until the scale is 1 again and so needs three
    // more. `e` wakes in the first frame after `open` is set.
    wait(Seconds(0), 'a', &order);
    wait(Seconds(0.25), 'b', &order);
    wait(RealSeconds(0.25), 'c', &order);
    wait(EndOfFrame(), 'd', &order);
    wait(Until([&] { return open; }), 'e', &order);
    EXPECT_EQ(order, "");
    Clock::SetScale(0);  // game time stands still, next-frame waits do not
    Step(1);
    EXPECT_EQ(order, "ad");
    Step(2);
    EXPECT_EQ(order, "adc");
    open = true;
    Clock::SetScale(1);
    Step(3);
    EXPECT_EQ(order, "adceb");
}

TEST_F(AsyncTest, EndsWithItsObject) {
    struct Thing : Object {
        Async<> Run(std::vector<int>* seen) {
            co_await Count(seen);  // a started child outlives its parent
        }
        Async<> Wait() {
            Alive alive;
            co_await Seconds(100);
        }
    };
    std::vector<int> seen;
    auto thing = std::make_unique<Thing>();
    auto run = thing->Run(&seen);
    auto outcome = Outcome(thing->Wait());
    // One `Alive` sits in `Count` and one in `Wait`. Destroying the object takes the latter away
    // and ends `Run` too, while `Count` goes on until the waits are reset.
    EXPECT_EQ(Alive::count, 2);
    thing.reset();
    EXPECT_EQ(Alive::count, 1);
    EXPECT_TRUE(run.IsDone());
    EXPECT_EQ(outcome.Get(), "cancelled");
    Step(2);
    EXPECT_EQ(seen, (std::vector{0, 1, 2}));
    Frame::Reset();
    EXPECT_EQ(Alive::count, 0);
    EXPECT_TRUE(log.empty());
}

TEST_F(AsyncTest, KeepsItsServiceAlive) {
    struct Saver : Service {
        Async<> Save(bool* saved) {
            co_await NextFrame();
            *saved = true;
        }
    };
    bool saved = false;
    auto saver = std::make_shared<Saver>();
    std::weak_ptr<Saver> watch = saver;
    // The running coroutine holds its `Service`: when the last outside pointer goes, `this` stays
    // valid until `Save` has finished.
    saver->Save(&saved);
    saver.reset();
    EXPECT_FALSE(watch.expired());
    Step(1);
    EXPECT_TRUE(saved);
    EXPECT_TRUE(watch.expired());
}

TEST_F(AsyncTest, CanBeStoppedFromOutsideAndFromWithin) {
    std::vector<int> seen;
    auto count = Count(&seen);
    auto outcome = Outcome(count);
    Step(1);
    count.Stop();
    EXPECT_EQ(outcome.Get(), "cancelled");
    EXPECT_EQ(Alive::count, 0);

    struct Suicide : Object {
        Async<> self;
        bool after = false;
        Async<> Run() {
            Alive alive;
            co_await NextFrame();
            self.Stop();
            after = true;  // it ends at its next wait, not in the middle
            // `Add` has its result at once, but even such a `co_await` is a point where a stopped
            // coroutine ends, so `after` stays true.
            co_await Add(1, 2);
            after = false;
        }
    } suicide;
    suicide.self = suicide.Run();
    Step(1);
    EXPECT_TRUE(suicide.after);
    EXPECT_TRUE(suicide.self.IsDone());
    EXPECT_EQ(Alive::count, 0);
    EXPECT_TRUE(log.empty());
}

TEST_F(AsyncTest, LogsOnlyErrorsThatNobodyAwaits) {
    support::ExpectError("nobody awaited this: broken");
    EXPECT_EQ(Outcome(Fail()).IsDone(), false);
    Step(1);
    EXPECT_TRUE(log.empty());
    Outcome(Fail()).Stop();  // whoever waited has gone
    Step(1);
    EXPECT_TRUE(log.empty());
    // Dropping the handle does not stop the coroutine. With no awaiter, its error becomes one log
    // line in the next frame.
    Fail();
    Step(1);
    ASSERT_EQ(log.size(), 1u);
    EXPECT_NE(log[0].find("broken"), std::string::npos);

    auto waiting = Outcome(Fail());
    waiting.Stop();
    Step(1);
    EXPECT_EQ(log.size(), 1u) << "it was awaited by somebody who no longer cares";
}

TEST_F(AsyncTest, WorkReturnsToTheMainThread) {
    auto run = []() -> Async<std::string> {
        // The pointer shows that a result which can only be moved gets through, and 42 that the
        // function ran off the main thread.
        auto value = co_await Work([] { return std::make_unique<int>(IsMainThread() ? 0 : 42); });
        if (!IsMainThread()) co_return "wrong thread";
        try {
            co_await Work([]() -> int { throw BadData("no"); });
        } catch (const BadData&) {
            co_return std::to_string(*value);
        }
        co_return "no error";
    };
    auto result = run();
    ASSERT_TRUE(StepUntil([&] { return result.IsDone(); }));
    EXPECT_EQ(result.Get(), "42");
}

// The worker may be done before Work returns.
TEST_F(AsyncTest, QuickWorkIsNotLost) {
    std::vector<Async<int>> results;
    // Many tiny jobs give that race many chances; one lost result would keep `All` from finishing
    // until `StepUntil` gives up.
    for (int i = 0; i < 2000; i++) results.push_back(Work([i] { return i; }));
    ASSERT_TRUE(StepUntil([&] { return All(results).IsDone(); }));
    for (int i = 0; i < 2000; i++) EXPECT_EQ(results[i].Get(), i);
}

TEST_F(AsyncTest, AllWaitsForAllAndFailsWithTheFirst) {
    Promise<> a;
    Promise<int> b;
    auto all = All(a.Future(), b.Future());
    a.SetProgress(0.5f);
    EXPECT_FLOAT_EQ(all.GetProgress(), 0.25f);
    a.Resolve();
    a.Resolve();  // settled once
    EXPECT_FALSE(all.IsDone());
    b.Resolve(1);
    EXPECT_TRUE(all.Succeeded());

    Promise<> never;
    auto failing = Outcome(All(never.Future(), Fail()));
    Step(1);
    EXPECT_EQ(failing.Get(), "broken");
    EXPECT_TRUE(All(std::vector<Async<>>{}).Succeeded());
}

TEST_F(AsyncTest, AForgottenPromiseIsCancelled) {
    Async<std::string> outcome;
    {
        Promise<> promise;
        outcome = Outcome(promise.Future());
        EXPECT_FALSE(outcome.IsDone());
    }
    EXPECT_EQ(outcome.Get(), "cancelled");
    int calls = 0;
    // A callback added after the end is called at once. `Succeeded()` is true because `Outcome`
    // caught the cancellation and returned normally.
    outcome.Then([&](auto& done) { calls += done.Succeeded(); });
    EXPECT_EQ(calls, 1);
}

TEST_F(AsyncTest, NoneWakesUpInWhatIsLeftOfItsObject) {
    struct Family : Object {
        std::unique_ptr<int> member = std::make_unique<int>(0);
        Async<> Child() { co_await Seconds(10); }
        // If the cancelled `Child` were to resume `Parent`, the handler there would run in an
        // object that is being destroyed.
        Async<> Parent(bool* woke) {
            try {
                co_await Child();
            } catch (const Cancelled&) {
                *woke = true;
            }
        }
    };
    bool woke = false;
    auto family = std::make_unique<Family>();
    auto parent = family->Parent(&woke);
    family.reset();
    EXPECT_TRUE(parent.IsDone());
    EXPECT_FALSE(woke);
}

// Takes the function by value, so it lives in the coroutine's frame; a reference to a temporary
// lambda would dangle after the first wait.
Async<> WaitUntil(std::function<bool()> test) { co_await Until(test); }

TEST_F(AsyncTest, ATestThatThrowsOrStopsItsOwnWaitEndsIt) {
    support::ExpectError("a wait ends: gone");
    auto throwing = WaitUntil([]() -> bool { throw BadCall("gone"); });
    Async<> stopping;
    const auto word = std::make_shared<std::string>("still here");
    stopping = WaitUntil([&stopping, word] {
        // Stops the very wait that is calling this lambda. The next line still reads the captured
        // `word`, so the closure must outlive its own call.
        stopping.Stop();
        return word->empty();
    });
    Step(3);
    EXPECT_TRUE(throwing.IsDone());
    EXPECT_TRUE(stopping.IsDone());
    EXPECT_EQ(log.size(), 1u);
}

TEST_F(AsyncTest, WaitsMayBeDroppedByOneOfThemAndBeginAnewMeanwhile) {
    auto stubborn = []() -> Async<> {
        auto never = WaitUntil(std::false_type());
        try {
            co_await never;
        } catch (const Cancelled&) {
        }
        // Begins a new wait while the waits are being dropped. It has to go as well, or `stubborn`
        // would last far beyond the two steps.
        co_await Seconds(100);
    }();
    auto dropping = []() -> Async<> {
        co_await NextFrame();
        Frame::DropWaits();
    }();
    auto later = WaitUntil(std::false_type());
    Step(2);
    EXPECT_TRUE(dropping.Succeeded());
    EXPECT_TRUE(stubborn.IsDone());
    EXPECT_TRUE(later.IsDone());
}

}  // namespace
