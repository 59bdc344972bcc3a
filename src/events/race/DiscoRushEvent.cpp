/*
 * Gives a race a time window of its own, which starts when the player joins, lasts RoundTimeLimit
 * seconds and is followed by a cooldown. While there is no window, time and end come from
 * RaceEvent. OnJoined stores the start in the state, and the methods for time left, status, icon
 * and release work from it.
 */
#include "events/race/DiscoRushEvent.h"

#include "core/device/Connectivity.h"

#include <cmath>

namespace Zelk {

base::Moment DiscoRushEvent::WindowEnd() const {
    return base::Moment(std::chrono::seconds(int64_t(State->CollectionStartTimeStamp) + Stage().Row().RoundTimeLimit));
}

double DiscoRushEvent::GetTimeLeft() const {
    constexpr double day = 24 * 60 * 60;
    // Without a window only the part below a whole day is given: 200000 seconds left read as
    // 27200.
    if (!HasWindow()) return std::floor(std::fmod(RaceEvent::GetTimeLeft(), day));
    return std::max(0.0, std::chrono::duration<double>(WindowEnd() - Now()).count());
}

base::Moment DiscoRushEvent::GetNextEndTime() const {
    // The next end is that of the cooldown, which comes after WindowEnd.
    return HasWindow() ? CoolDownEnd() : RaceEvent::GetNextEndTime();
}

bool DiscoRushEvent::DoesMyTimeSpanContain(base::Moment moment) const {
    return HasWindow() ? !IsWindowOver() : RaceEvent::DoesMyTimeSpanContain(moment);
}

// The rivals may have scored in the window's last minute.
bool DiscoRushEvent::HasFinalStandings() const {
    return RaceEvent::HasFinalStandings() && (!IsWindowOver() || CachedRemoteData().IsFinal);
}

bool DiscoRushEvent::ShouldShowIcon() const {
    // Keeps the icon for a finished, closed race, though not while leaving it is in progress.
    const bool isCoolingDown = Joined() && Status() == ResultRaceStatus::Closed && IsFinished();
    return (isCoolingDown && !LeaveRaceInProgress()) || RaceEvent::ShouldShowIcon();
}

// The start it fills in lies one whole RoundTimeLimit back, so that the window ends right now: at
// 5000 with a limit of 600 it becomes 4400.
void DiscoRushEvent::ProcessState() {
    RaceEvent::ProcessState();
    // A save that is joined without a window could never finish.
    if (Joined() && !HasWindow()) State->CollectionStartTimeStamp = UnixSeconds(Now()) - Stage().Row().RoundTimeLimit;
}

base::Async<bool> DiscoRushEvent::LeaveRace() {
    // Closed is the status that ShouldShowIcon and IsReadyToRelease ask for.
    if (IsFinished()) State->RaceStatus = int(ResultRaceStatus::Closed);
    return RaceEvent::LeaveRace();
}

bool DiscoRushEvent::IsReadyToRelease() const {
    if (RaceEvent::IsReadyToRelease()) return true;
    if (Status() != ResultRaceStatus::Closed || !Connectivity::Reachable || MayOwePrize()) return false;
    // With a cooldown, release waits for its end; without one, it waits until NotExpiredByTimeYet
    // turns false.
    return Stage().Row().RoundCoolDown > 0 ? IsCoolDownOver() : !NotExpiredByTimeYet();
}

ResultRaceStatus DiscoRushEvent::StatusFrom(const BCUserRaceData& data) const {
    const ResultRaceStatus status = RaceEvent::StatusFrom(data);
    // Between the window's end and the cooldown's end the race counts as Closed whatever the data
    // says, unless it is Expired.
    const bool isCoolingDown = status != ResultRaceStatus::Expired && IsWindowOver() && !IsCoolDownOver();
    return isCoolingDown ? ResultRaceStatus::Closed : status;
}

// The window is the server's. Its start is the mark of the reward for joining.
void DiscoRushEvent::OnJoined() {
    if (Status() != ResultRaceStatus::Active) return;
    // The window is compared with Now(), which may differ from the server's clock. If Now() is 30
    // seconds ahead, a join at 1000 is stored as 1030.
    const double testersOffset = std::round(std::chrono::duration<double>(Now() - base::Clock::ServerNow()).count());
    State->CollectionStartTimeStamp = CachedRemoteData().JoinTimestamp + testersOffset;
    const RewardDict reward = RewardsUtility::RewardStringsToDict({_row->JoinReward});
    if (!RewardsUtility::IsRewardValid(reward)) return;
    // The next rush begins after this one's cooldown, and no clock brings it forward.
    const std::string welcome = Uid() + "_welcome";
    // The ledger gets the server's time without that offset.
    const int64_t joinedAt = CachedRemoteData().JoinTimestamp;
    const int length = Stage().Row().RoundTimeLimit + Stage().Row().RoundCoolDown;
    if (Ledger().WasPaidWithin(welcome, joinedAt, length)) return;
    _joinReward = Pay(reward, [&] {
        Ledger().MarkPaid(welcome, joinedAt);
        return true;
    });
}

}  // namespace Zelk
