/*
 * Carries a team event through its episode, from launch and joining to finalizing and release.
 * ProcessState is the driver: it compares the saved State with the clock, the connection and the
 * team, and takes the steps that are due. While the event is being visited it holds back
 * finalizing and release, so its windows can finish with the same State. Changes that others must
 * see are reported through Manager.OnEpisodeChanged.
 */
#include "events/team/TeamEvent.h"

#include "core/analytics/Analytics.h"
#include "core/device/Connectivity.h"
#include "events/team/TeamEventManager.h"
#include "hud/badges/GameNotificationManager.h"
#include "player/IAccountManager.h"

namespace Zelk {

// The base is initialized before the members, so it reads the row before EventConfig takes it over
// by the move. The kind is kept by reference and must outlive the event.
TeamEvent::TeamEvent(TeamEventManager& manager, Row row, const TeamEventKind& kind)
    : SavedEvent(manager, *row),
      Manager(manager),
      EventConfig(std::move(row)),
      _kind(kind),
      _leaderboard(*this, manager.Context()) {}

void TeamEvent::Resume() {
    if (IsLaunched()) _leaderboard.LoadStoredReply();
}

BaseNotifier& TeamEvent::Notifier() const { return Context().Resolve<GameNotificationManager>()->EventLeaf(Uid()); }

bool TeamEvent::IsInTeam() const { return Context().Resolve<IAccountManager>()->IsInTeam(); }

// An episode that is not the latest has no time left, so it counts as Finished whatever the clock
// says.
double TeamEvent::GetTimeLeft() const { return IsLatest() ? TimedEvent::GetTimeLeft() : 0; }

bool TeamEvent::ShouldShowIcon() const {
    // Once joined, the icon stays after the time is up, so that the result can be seen. Others see
    // it only during the active time, and not if they changed teams in this period.
    return IsLaunched() && (Joined() || (ActiveTimeNow() && !State->TeamChangedDuringCurrentPeriod));
}

bool TeamEvent::HasJustBeenUnlocked() const {
    // True only while the required level is the highest one passed; the next level passed ends it.
    return IsLaunched() && IsInTeam() && Manager.HighestPassedLevelUid() == EventConfig->RequiredLevelUid;
}

void TeamEvent::MarkInvitationShown() {
    State->WaitingToBeNotified = false;
    PlayerManager().Save();
}

// --- Beginning ---

void TeamEvent::ProcessState() {
    if (!Manager.IsBeingVisited(Uid())) {
        FollowClock();
        if (Finished() && !HasResultToTell()) TryFinalize();  // he has gone on before its last window
    }
    // A clock that was set back has taken the prize that the badge promises.
    const bool owesNothing = !Finished() && !Finalized() && !HasAnyRewardsToCollect();
    if (IsLaunched() && owesNothing && Notifier().GetRewardStatus() > 0) Notifier().ResetNotifier();
    // Release comes before the launch check, since IsReadyToLaunch refuses while an episode is
    // still launched. This way one pass can end an old episode and begin the next.
    if (IsReadyToRelease() && !Manager.IsBeingVisited(Uid())) Release();
    if (IsReadyToLaunch()) {
        if (AvailableForHighestPassedLevel()) Launch();
    } else if (IsLaunched() && !Joined() && IsInTeam()) {
        JoinIfLaunched();
    } else if (!IsInTeam()) {
        OnTeamChanged();
    }
}

// What has ended stays until it is paid: the server removes whoever is away for a month. It owes nothing to somebody
// who has given it no points, and tells him nothing.
void TeamEvent::OnTeamChanged() {
    // A running episode is lost with any change of team. An ended one is lost only by a player who
    // is now in no team and has no submitted points.
    if (Joined() && (!Finished() || (!IsInTeam() && CurrentSubmittedOwnScore() < 1))) LoseEpisode();
}

bool TeamEvent::IsReadyToLaunch() { return !IsLaunched() && Connectivity::Reachable && ActiveTimeNow() && MayBegin(); }

void TeamEvent::BeginEpisode() {
    CreateNewTeamEventState();
    // Players without a team keep this badge as an invitation. For those in a team, JoinIfLaunched
    // clears it again right away.
    Notifier().SetNotifier(1);
    PlayerManager().Save();
    if (IsInTeam()) JoinIfLaunched();
    Manager.OnEpisodeChanged(*this);
}

void TeamEvent::CreateNewTeamEventState() {
    SavedStates().ReleaseEventState(Uid());
    // The old entry is released first, so there is one state for this Uid. The -1 values mean that
    // nothing has been received or shown yet, as 0 would be a real index.
    State = SavedStates().CreateEventState(Uid());
    State->CurrentStartTimestamp = int(UnixSeconds(GetCurrentStartTime()));
    State->LocalLeaderboardVersion = -1;
    State->PrevShownOwnLeaderboardIndex = State->PrevShownOwnTeamLeaderboardIndex = -1;
    State->WaitingToBeNotified = true;
}

void TeamEvent::JoinIfLaunched() {
    // The Joined test keeps the start of a round from being logged twice, since both BeginEpisode
    // and ProcessState call this.
    if (!IsLaunched() || Joined()) return;
    LogRound("_started", "round_start", false);
    State->Joined = true;
    Notifier().ResetNotifier();
    PlayerManager().Save();
    FetchLeaderboardData(false);
}

void TeamEvent::LogRound(const char* suffix, const char* family, bool withScores) const {
    BaseEvent round{"game_events", {{"category", Uid() + suffix}, {"family", family}}};
    if (const auto* team = Context().Resolve<IAccountManager>()->Profile().CurrentTeam()) {
        round.EventParameters.Set("team_uid", team->TeamUid.Or(""));
        round.EventParameters.Set("team_members", int(team->Members.size()));
    }
    if (withScores) {
        round.EventParameters.Set("event_score", CurrentTeamTotalScore());
        round.EventParameters.Set("player_score", CurrentOwnScore());
    }
    Analytics::LogEvent(round);
}

// --- Ending ---

void TeamEvent::ProcessAfterViewing() {
    if (IsLaunched()) {
        // What is current becomes what was last shown, so HasMilestoneProgress turns false until
        // the team reaches another chest.
        State->PrevShownTeamScore = State->CurrentTeamScore;
        State->PrevShownOwnScore = State->CurrentOwnScore;
        State->PrevShownMilestoneStates = State->MilestoneStates;
        PlayerManager().Save();
    }
    HasAnyRewardsToCollect() || Finalized() ? Notifier().SetNotifier(1, 1) : Notifier().ResetNotifier();
}

// Whoever has scored sees which place that brought, also if it brings no prize. The windows finalize the episode then.
bool TeamEvent::HasResultToTell() const {
    // One collected reward of either kind is enough to count as told.
    const bool wasTold = State && (State->TeamVsTeamRewardCollected || State->ContributionRewardCollected);
    return Finished() && CurrentOwnScore() > 0 && !wasTold;
}

bool TeamEvent::ReadyToFinalize() const { return Joined() && IsDecided() && !HasAnyRewardsToCollect(); }

void TeamEvent::TryFinalize() {
    // Finalized is set once, so the end is logged once. Nothing is saved here, and HasResultToTell
    // is not consulted: a caller that wants the result shown first must ask for it.
    if (!ReadyToFinalize() || Finalized()) return;
    LogRound("_ended", "round_end", true);
    State->Finalized = true;
}

bool TeamEvent::IsReadyToRelease() const {
    if (!IsLaunched() || !Connectivity::Reachable) return false;
    // An episode that was never joined can go as soon as it no longer runs; a joined one has to be
    // finalized first.
    return Finalized() || (!Joined() && !RunsNow());
}

void TeamEvent::TryLeaveAndRelease() { IsReadyToRelease() ? Release() : Manager.OnEpisodeChanged(*this); }

void TeamEvent::Release() {
    if (!State) return;
    // A completed or rewarded episode is put away as Paid. One that still runs is dropped, and any
    // other is put away as Ended.
    if (Completed() || State->TeamVsTeamRewardCollected || State->ContributionRewardCollected) {
        PutAway(PeriodStanding::Paid);
    } else if (RunsNow()) {
        Drop();
    } else {
        State->Finalized = false;  // it was told how it ended, and got nothing
        PutAway(PeriodStanding::Ended);
    }
    FollowClock();  // a later episode may have waited for this one
    Manager.OnEpisodeChanged(*this);
}

void TeamEvent::OnPutAway() {
    Notifier().ResetNotifier();
    // The board belongs to the episode that was put away and must not be shown for the next one.
    _leaderboard.Release();
}

void TeamEvent::OnClockFollowed() {
    FetchLeaderboardData(true);
    Manager.OnEpisodeChanged(*this);
}

}  // namespace Zelk
