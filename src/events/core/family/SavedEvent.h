#pragma once

#include "core/device/Connectivity.h"
#include "events/core/family/TimedEvent.h"
#include "player/IPlayerManager.h"
#include "player/PeriodLedger.h"
#include "player/Player.h"
#include "player/StateProxies.h"

namespace Zelk {

template <class T>
T RecordOfStates(PBGame::ByUid<std::shared_ptr<T>> PBGame::PBPlayer::*);

// An event with a state in the player's record: that of the running in hand. The others lie in the player's
// PeriodLedger, so that a clock may jump over an end and back. Its kind names the field that has its states:
//
//     class RaceEvent : public SavedEvent<&PBGame::PBPlayer::RaceEventStates>
//
// calls FollowClock before it looks whether something begins or ends, begins only what MayBegin, and lets go of what is
// over by PutAway.
template <auto StatesOfPlayer>
class SavedEvent : public TimedEvent {
protected:
    using Record = decltype(RecordOfStates(StatesOfPlayer));
    using PeriodStanding = PBGame::PeriodStanding;

    template <class Row>
    SavedEvent(TimedEventManager& manager, const Row& row) : TimedEvent(manager, row) {
        State = SavedStates().GetEventState(Uid());
    }

    virtual int64_t StartOf(const Record& state) const = 0;  // Unix seconds; 0 for one that has not begun
    virtual void OnPutAway() {}                              // before it goes, with its lists, badges and maps
    virtual void OnClockFollowed() {}                        // another running is in hand, or none

    // Lays aside a running whose start lies ahead, and takes up the one that has its time.
    void FollowClock() {
        const int64_t now = int64_t(UnixSeconds(Now()));
        const auto before = State;
        if (State && StartOf(*State) > now) PutAway(PeriodStanding::Resting);
        if (!State) State = Ledger().template TakeUp<Record>(Uid(), now, RunningStart());
        if (State == before) return;
        if (State) (PlayerManager().Player()->PlayerDO().*StatesOfPlayer)[Uid()] = State;
        PlayerManager().Save();
        OnClockFollowed();
    }
    // None has begun after the running in hand, which may be over.
    bool IsLatest() const { return State && StartOf(*State) == int64_t(UnixSeconds(GetCurrentStartTime())); }
    bool RunsNow() const { return IsLatest() && DoesCurrentTimeSpanContain(Now()); }
    int PeriodVersion() const { return State ? int(StartOf(*State) / 60) : 0; }  // as questions to the server name it
    // The server refuses what is asked about a running that has yet to begin.
    bool MayAskServer() const {
        return Connectivity::Reachable && State && double(StartOf(*State)) <= UnixSeconds(Now());
    }
    // Whether the running that has its time may begin. One that has begun already is taken up instead: that in hand may
    // have kept it in the ledger until now.
    bool MayBegin() {
        const auto before = State;
        FollowClock();
        return State == before && !Ledger().IsPaid(Uid(), RunningStart());
    }

    void PutAway(PeriodStanding standing) {
        const int64_t start = StartOf(*State);
        const auto state = State;
        Drop();
        Ledger().LayAside(Uid(), start, standing, *state);
    }
    // It may begin anew.
    void Drop() {
        OnPutAway();
        SavedStates().ReleaseEventState(Uid());
        State = nullptr;
        PlayerManager().Save();
        LetNextBegin();
    }

    PeriodLedger Ledger() const { return PeriodLedger(PlayerManager().Player()->PlayerDO()); }
    GenericEventStateProxy<Record> SavedStates() const {
        return GenericEventStateProxy<Record>(PlayerManager().Player()->PlayerDO().*StatesOfPlayer);
    }

    std::shared_ptr<Record> State;  // null without one

private:
    // 0 while none runs.
    int64_t RunningStart() const {
        return DoesCurrentTimeSpanContain(Now()) ? int64_t(UnixSeconds(GetCurrentStartTime())) : 0;
    }
};

}  // namespace Zelk
