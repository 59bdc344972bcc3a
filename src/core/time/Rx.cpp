/*
 * Keeps the calls that are to come in one list and makes those that are due when the Tweens event
 * of the frame fires. A DelayedCall holds only a number, by which it finds its call in the list,
 * so a handle whose call is over simply finds nothing. A call that repeats is one entry, put back
 * with a new due time at each turn.
 */
#include "core/time/Rx.h"

#include "base/Frame.h"
#include "core/log/BDebug.h"
#include "core/time/DueList.h"

namespace Zelk {

namespace {

struct Call {
    uint64_t number = 0;
    base::Delegate<> action;
    double due = 0;
    double period = 0;
    int loops = 1;  // that are left; below 0: for ever
};

// The first call gets 1, so a DelayedCall that was never assigned, with its 0, matches none.
uint64_t lastNumber = 0;
DueList<Call> calls;

void Make(const base::Delegate<>& action) {
    try {
        action();
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::General, "Rx Exception {}", error.what());
    }
}

void MakeDueCalls() {
    Call call;
    while (calls.Take(call)) {
        // A delegate that has become empty also ends its series here, since the call is not put
        // back.
        if (!call.action) continue;
        base::Delegate<> action = call.action;
        // With 3 loops the count goes to 2, 1 and 0, and the call is put back twice: three calls
        // in all.
        if (call.loops < 0 || --call.loops > 0) {
            // Counted from when it was due, so that the periods add up.
            call.due += call.period;
            // Due at 10 with a period of 1 but taken at 10.3, it waits 0.7 and not 1. It goes back
            // before its action is made, so that the action can kill its own series.
            calls.Add(call.due - base::Clock::Time(), std::move(call));
        }
        Make(action);
    }
}

uint64_t Schedule(double seconds, double period, int loops, base::Delegate<> action) {
    // The first call hooks the list to the frame, once for the whole run; Reset leaves the hook in
    // place.
    static const bool isHooked = (base::Frame::Tweens.Add(MakeDueCalls), true);
    (void)isHooked;
    calls.Add(seconds, {++lastNumber, std::move(action), base::Clock::Time() + seconds, period, loops});
    return lastNumber;
}

}  // namespace

bool DelayedCall::IsActive() const {
    Call* call = calls.Find([this](const Call& call) { return call.number == _number; });
    return call && call->action;
}

void DelayedCall::Kill(bool complete) {
    auto isThis = [this](const Call& call) { return call.number == _number; };
    Call* call = calls.Find(isThis);
    if (!call) return;
    base::Delegate<> action = call->action;
    // Removed before the action is made, so the action finds its own call no longer active and
    // cannot complete it twice.
    calls.RemoveIf(isThis);
    if (complete) Make(action);
}

DelayedCall Rx::Invoke(double seconds, base::Delegate<> action) { return InvokeSeries(seconds, 1, std::move(action)); }

DelayedCall Rx::InvokeSeries(double period, int loops, base::Delegate<> action) {
    DelayedCall call;
    call._number = Schedule(period, period, loops, std::move(action));
    return call;
}

DelayedCall Rx::InvokeRepeating(double first, double period, base::Delegate<> action) {
    DelayedCall call;
    // Without a period it would come back every frame for ever, so it is made just once.
    call._number = Schedule(first, period, period > 0 ? -1 : 1, std::move(action));
    return call;
}

void Rx::Reset() { calls = {}; }

}  // namespace Zelk
