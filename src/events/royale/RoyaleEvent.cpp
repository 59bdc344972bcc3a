// The royale's time: launch, instances, cooldown and release. RoyaleEvent_round.cpp has the round.
#include "events/royale/RoyaleEvent.h"

#include "core/collections/CleanFields.h"
#include "core/device/Connectivity.h"
#include "hud/badges/GameNotificationManager.h"

namespace Zelk {

RoyaleEvent::RoyaleEvent(TimedEventManager& manager, std::shared_ptr<const RoyaleGameEventConfig> row)
    : SavedEvent(manager, *row), _row(std::move(row)) {
    if (_row->StepPlayersRanges.empty()) throw base::BadData("Royale " + Uid() + " has no steps");
    if (TotalPlayers() < 1) throw base::BadData("Royale " + Uid() + " has no players");
    // The order matters: outside Debug, GetTotalInstances divides by InstanceSeconds, and it is
    // not reached if that is below 1.
    if (InstanceSeconds() < 1 || GetTotalInstances() < 1) throw base::BadData("Royale " + Uid() + " has no instance");
    if (RoundWon()) Notifier().SetNotifier(1, 1);
}

// State can be null, as before a launch; this shared empty state lets the getters answer even
// then. Code that writes needs State itself.
const PBGame::PBRoyaleEventState& RoyaleEvent::Saved() const {
    static const PBGame::PBRoyaleEventState notLaunched;
    return State ? *State : notLaunched;
}

BaseNotifier& RoyaleEvent::Notifier() const { return Context().Resolve<GameNotificationManager>()->EventLeaf(Uid()); }

// Negative when this royale is further on: step 5 against step 2 gives -3. Against another kind of
// event it is -1.
int RoyaleEvent::CompareTo(const TimedEvent& other) const {
    const auto* royale = dynamic_cast<const RoyaleEvent*>(&other);
    return royale ? royale->CurrentStep() - CurrentStep() : -1;
}

bool RoyaleEvent::DescribeForLiveOps(LiveOpsEvent& report) const {
    report.score = CurrentStep();
    return IsLaunched();
}

// --- Launch and release ---

void RoyaleEvent::ProcessState() {
    FollowClock();
    if (IsReadyToRelease()) Release();
    const bool isOpen = DoesMyActiveTimeSpanContain(Now()) && MayBegin();
    if (!IsLaunched() && Connectivity::Reachable && isOpen && AvailableForHighestPassedLevel()) Launch();
    // A joined round keeps its instance, so that it can run out of time. Launch leaves the index
    // at -1, so with no round joined the same call goes on to take up the current instance.
    if (IsLaunched() && !Joined()) UpdateInstance();
}

bool RoyaleEvent::DoesMyActiveTimeSpanContain(base::Moment moment) const {
    if (Scheduling().type == SchedulingType::Debug) return true;
    // The last minutes are closed: with an end at 12:00 and a lockdown of 30, this is false from
    // 11:30 on.
    return DoesMyTimeSpanContain(moment) &&
           moment < GetCurrentEndTime() - std::chrono::minutes(_row->LockdownBeforeInstanceEndInMinutes);
}

bool RoyaleEvent::IsReadyToRelease() const {
    // A won round is asked about first and holds back the release even if the event is no longer
    // the latest, so its prize can still be paid. A round that is merely joined does not.
    if (!IsLaunched() || RoundWon()) return false;
    if (!IsLatest()) return true;
    return !Joined() && Connectivity::Reachable && !ActiveTimeNow();
}

void RoyaleEvent::Launch() {
    if (!State) State = SavedStates().CreateEventState(Uid());
    State->CurrentStartTimestamp = int(UnixSeconds(GetLastStartTime()));
    State->LastJoinedInstanceIndex = -1;
    PlayerManager().Save();
}

void RoyaleEvent::Release() {
    TriggerLiveOpsEvent("end");
    PutAway(PeriodStanding::Ended);
}

void RoyaleEvent::OnPutAway() {
    TryRestorePenalizableScore();
    Notifier().ResetNotifier();
}

// --- Instances ---

int RoyaleEvent::InstanceSeconds() const {
    // In Debug the days are read as minutes: 3 gives a single instance of 180 seconds.
    return 60 * (Scheduling().type == SchedulingType::Debug ? _row->DurationInDays : _row->InstanceDurationInMinutes);
}

int RoyaleEvent::GetTotalInstances() const {
    return Scheduling().type == SchedulingType::Debug ? 1 : _row->DurationInDays * 86400 / InstanceSeconds();
}

// A clock may go back to an instance that was played. Its cap and its cooldown rest in the ledger, and return with it.
void RoyaleEvent::UpdateInstance() {
    const int now = int(UnixSeconds(Now())), index = (now - State->CurrentStartTimestamp) / InstanceSeconds();
    if (index < 0 || index >= GetTotalInstances() || index == State->LastJoinedInstanceIndex) return;
    const std::string instances = Uid() + "_instances";
    // Must happen before the index moves and the state is cleaned, as the old start and the old
    // counts go into the ledger.
    if (State->RoundsPlayedInCurrentInstance > 0) {
        Ledger().LayAside(instances, StartOfInstance(State->LastJoinedInstanceIndex), PeriodStanding::Ended, *State);
    }
    State->LastJoinedInstanceIndex = index;
    CleanFields(*State, PBGame::PBRoyaleEventState::CleanInstance);
    const auto known = Ledger().TakeUp<PBGame::PBRoyaleEventState>(instances, now, StartOfInstance(index));
    if (known) {
        State->WinsInCurrentInstance = known->WinsInCurrentInstance;
        State->RoundsPlayedInCurrentInstance = known->RoundsPlayedInCurrentInstance;
        // After a clock has gone back, a finish at 5000 seen from 3000 becomes 3000; otherwise the
        // cooldown would last longer than its full length.
        State->LastRoundFinishTime = std::min(known->LastRoundFinishTime, now);
        State->LastRoundWinnersCount = known->LastRoundWinnersCount;
    }
    State->WaitingToBeNotified = !known;
    known ? Notifier().ResetNotifier() : Notifier().SetNotifier(1);
    PlayerManager().Save();
}

double RoyaleEvent::GetTimeLeftInCurrentInstance() const {
    if (!IsLaunched()) return 0;
    // The end of the stored instance, not of the one the clock is in: index 2 with instances of
    // 14400 seconds ends 43200 after the start. A joined round that outlasts it therefore has 0
    // left.
    const double end = State->CurrentStartTimestamp + (State->LastJoinedInstanceIndex + 1.0) * InstanceSeconds();
    return std::max(0.0, end - UnixSeconds(Now()));
}

// --- Between rounds ---

LastRoundResult RoyaleEvent::GetLastRoundResult() const {
    // One number carries the result: above 0 it is the winners of a won round, and -1 is a loss
    // with cooldown. 0 and -2 read as Unknown, for which no cooldown runs.
    if (LastRoundWinnersCount() > 0) return LastRoundResult::Won;
    return LastRoundWinnersCount() == LossCooldownEnabledIndicator ? LastRoundResult::Lost : LastRoundResult::Unknown;
}

double RoyaleEvent::GetCooldownTimeLeft() const {
    const LastRoundResult result = GetLastRoundResult();
    if (Joined() || result == LastRoundResult::Unknown) return 0;
    const int minutes = result == LastRoundResult::Won ? _row->WinCooldownInMinutes : _row->LossCooldownInMinutes;
    return std::max(0.0, State->LastRoundFinishTime + 60.0 * minutes - UnixSeconds(Now()));
}

// --- What the player sees ---

bool RoyaleEvent::ShouldShowIcon() const {
    // A joined player keeps the icon through the lockdown; a reached cap hides it even then.
    return IsLaunched() && !MaxCapReached() && (Joined() || DoesMyActiveTimeSpanContain(Now()));
}

void RoyaleEvent::MarkInvitationShown() {
    if (State) State->WaitingToBeNotified = false;
    PlayerManager().Save();
}

bool RoyaleEvent::ShouldBeAutoShown(RoyaleAutoshowCondition condition) const {
    if (condition == RoyaleAutoshowCondition::NonJoined)
        return Saved().WaitingToBeNotified && CanJoin() && ShouldShowIcon();
    if (condition == RoyaleAutoshowCondition::RoundOver) return Joined() && (RoundWon() || HasRunOutOfTime());
    if (!Joined() || MaxCapReached() || !ActiveTimeNow()) return false;
    const RoyaleEventChangeType change = ChangeType();
    // Match3 answers to a loss alone, Normal to any change.
    if (condition == RoyaleAutoshowCondition::Match3) return change == RoyaleEventChangeType::Loss;
    return change != RoyaleEventChangeType::None;
}

}  // namespace Zelk
