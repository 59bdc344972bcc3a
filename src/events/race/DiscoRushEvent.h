/*
 * Turns the race to a goal into a timed round by overriding the questions that RaceEvent asks
 * about itself. A non-zero CollectionStartTimeStamp in the saved state marks a window, and its end
 * finishes the round whatever the score. The cool-down is counted from that same end.
 */
#pragma once

#include "events/race/RaceEvent.h"

namespace Zelk {

// A race against the clock: joining opens a window, and whoever has collected most when it closes wins.
class DiscoRushEvent : public RaceEvent {
public:
    using RaceEvent::RaceEvent;

    double GetTimeLeft() const override;
    base::Moment GetNextEndTime() const override;
    bool DoesMyTimeSpanContain(base::Moment moment) const override;
    bool IsEventActive() const override { return RaceEvent::IsEventActive() && !IsWindowOver(); }
    bool IsFinished() const override { return Status() == ResultRaceStatus::Stopped || IsWindowOver(); }
    bool HasFinalStandings() const override;
    bool ShouldShowIcon() const override;
    bool HasResultToTell() const override { return HasJoinReward() || RaceEvent::HasResultToTell(); }
    void ProcessState() override;
    base::Async<bool> LeaveRace() override;

    // What joining has paid, for whoever shows it.
    bool HasJoinReward() const { return bool(_joinReward); }
    Granted TakeJoinReward() { return std::exchange(_joinReward, {}); }

protected:
    // The score goal plays no part here: a rank that carries a reward is enough.
    bool UserWonEvent() const override { return IsInPrizePlace(); }
    bool IsReadyToRelease() const override;
    ResultRaceStatus StatusFrom(const BCUserRaceData& data) const override;
    void OnJoined() override;

private:
    bool HasWindow() const { return State && State->CollectionStartTimeStamp != 0; }
    base::Moment WindowEnd() const;
    base::Moment CoolDownEnd() const { return WindowEnd() + std::chrono::seconds(Stage().Row().RoundCoolDown); }
    bool IsWindowOver() const { return HasWindow() && Now() >= WindowEnd(); }
    // With a RoundCoolDown of 0 the cool-down never counts as over, rather than ending at once.
    bool IsCoolDownOver() const { return Stage().Row().RoundCoolDown > 0 && Now() > CoolDownEnd(); }

    Granted _joinReward;
};

}  // namespace Zelk
