#include "base/Frame.h"

#include "base/Async.h"
#include "base/Clock.h"
#include "base/Workers.h"

#include <algorithm>

namespace base {

// --- Waits that the frame loop ends ---

class Waits {
public:
    // In the order in which they began; an empty place is a coroutine that left.
    static inline std::vector<FrameWait*> waiting;

    static void Resume(bool endOfFrame) {
        // Those that begin meanwhile stand behind the end and wait at least one frame.
        for (size_t i = 0, count = waiting.size(); i < std::min(count, waiting.size()); i++) {
            if (!waiting[i]) continue;
            bool due = endOfFrame ? waiting[i]->_until == FrameWait::Until::EndOfFrame : IsDue(i);
            if (due) Take(i)->Resume();
        }
        std::erase(waiting, nullptr);
    }

    // Whoever hears that one was stopped may begin to wait anew, and is stopped in turn.
    static void Clear() {
        constexpr int mostRounds = 16;
        for (int round = 0; round < mostRounds; round++) {
            for (size_t i = waiting.size(); i-- > 0;) {
                if (waiting[i]) Take(i)->Stop();
            }
        }
    }

private:
    static AsyncState* Take(size_t place) {
        return std::exchange(std::exchange(waiting[place], nullptr)->_coroutine, nullptr);
    }

    static bool IsDue(size_t place) {
        const FrameWait& wait = *waiting[place];
        if (wait._frame >= Clock::Frame()) return false;
        switch (wait._until) {
        case FrameWait::Until::Time:
            return Clock::Time() >= wait._due;
        case FrameWait::Until::RealTime:
            return Clock::RealTime() >= wait._due;
        case FrameWait::Until::Test:
            return Passes(place);
        case FrameWait::Until::EndOfFrame:
            return false;
        }
        return false;
    }

    // The test may end its own coroutine, so it is taken out while it runs. One that throws would do so in every
    // frame: that is told once, and its coroutine ends.
    static bool Passes(size_t place) {
        auto test = std::move(waiting[place]->_test);
        try {
            const bool passed = test();
            if (!waiting[place]) return false;
            waiting[place]->_test = std::move(test);
            return passed;
        } catch (...) {
            LogException(std::current_exception(), "a wait ends");
            if (waiting[place]) Take(place)->Stop();
            return false;
        }
    }
};

FrameWait::~FrameWait() {
    if (!_coroutine) return;
    auto place = std::find(Waits::waiting.begin(), Waits::waiting.end(), this);
    if (place != Waits::waiting.end()) *place = nullptr;
}

void FrameWait::Begin(AsyncState* coroutine) {
    _coroutine = coroutine;
    _frame = Clock::Frame();
    if (_until == Until::Time) _due = _due < 0 ? Clock::Time() : Clock::Time() + _due;
    if (_until == Until::RealTime) _due += Clock::RealTime();
    Waits::waiting.push_back(this);
}

// --- The frame ---

void Frame::Step(double seconds) {
    Clock::Advance(seconds);
    Input.Guarded();

    static double owed = 0;
    if (Clock::Frame() == 1) owed = 0;            // the clock has begun anew
    owed = std::min(owed + Clock::Delta(), 0.2);  // after a long pause the game does not race to catch up
    for (; owed >= FixedSeconds - 1e-9; owed -= FixedSeconds) FixedStep.Guarded();

    Update.Guarded();
    Tweens.Guarded();
    Messages.Guarded();
    // Simulated time must not run ahead of what other threads do, or no two runs are the same.
    if (Clock::IsSimulated()) FinishWork();
    RunPosted();
    Waits::Resume(false);
    LateUpdate.Guarded();
    Draw.Guarded();
    Waits::Resume(true);
    CleanUp.Guarded();
}

void Frame::DropWaits() { Waits::Clear(); }

void Frame::Reset() {
    DropWaits();
    DropPosted();
}

}  // namespace base
