#pragma once

#include "base/Format.h"
#include "config/tables/Events.h"
#include "events/core/family/SavedEvent.h"
#include "events/team/TeamEventLeaderboard.h"
#include "ui/views/ModalsType.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class BaseNotifier;
class TeamEventManager;

ENUM(TeamEventType, TeamCoop, TeamVsTeam);

// What tells the windows and texts of the two kinds apart.
struct TeamEventKind {
    TeamEventType type;
    ModalsType introModal, mainModal;
    const char *inTeamDescription, *notInTeamDescription, *infoDescription, *contributionRewardTitle;  // ids of texts
};

// An event that the player's whole team plays. Each running of it is an episode: it is launched, joined by whoever is
// in a team, ends when the time is up or the last chest is reached, is finalized once nothing is left to collect or to
// tell, and is then released. TeamEvent.cpp has that life, TeamEvent_scores.cpp the scores and rewards.
class TeamEvent : public SavedEvent<&PBGame::PBPlayer::TeamEventStates> {
public:
    static constexpr int AllMilestones = -1;
    using Row = std::shared_ptr<const TeamCoopGameEventConfig>;

    void Resume();  // with the episode in the save, if there is one
    const TeamEventKind& Kind() const { return _kind; }
    TeamEventType Type() const { return _kind.type; }
    BaseNotifier& Notifier() const;

    // --- The episode ---
    bool IsLaunched() const override { return State && State->CurrentStartTimestamp != 0; }
    bool Joined() const { return State && State->Joined; }
    bool Finished() const { return GetTimeLeft() <= 0; }
    bool Completed() const;
    bool Finalized() const { return State && State->Finalized; }
    double GetTimeLeft() const override;

    void ProcessState();
    void OnTeamChanged();
    void JoinIfLaunched();
    void ProcessAfterViewing();
    bool HasResultToTell() const;
    bool HasPrizeToTell() const { return HasAnyRewardsToCollect() || HasResultToTell(); }
    bool ReadyToFinalize() const;
    void TryFinalize();
    bool IsReadyToRelease() const;
    void TryLeaveAndRelease();
    void Release();

    bool ShouldShowIcon() const;
    virtual bool ShouldBeAutoShown() const { return IsLaunched() && Joined() && Finished(); }
    bool HasJustBeenUnlocked() const;
    bool IsInvitationDue() const { return ShouldShowIcon() && !Joined() && State->WaitingToBeNotified; }
    void MarkInvitationShown();  // an episode invites once
    static bool CanShowInScreen(ScreenType screen) { return !HasAny(screen, ScreenType::PopupCity); }

    // --- Scores ---
    int GetScoreValue(const std::string& levelUid) const;
    bool CanSendScore() const { return Joined() && RunsNow() && !Completed(); }
    bool AddScore(const std::string& levelUid);  // neither saves nor submits
    void DebugSetScore(int score);
    int TakeLastAddedScoreDeltaToShow() { return State ? std::exchange(State->LastAddedScoreDeltaToShow, 0) : 0; }

    int CurrentOwnScore() const { return IsLaunched() ? State->CurrentOwnScore : 0; }
    int CurrentSubmittedOwnScore() const { return IsLaunched() ? State->CurrentSubmittedOwnScore : 0; }
    int CurrentTeamTotalScore() const { return IsLaunched() ? State->CurrentTeamScore : 0; }
    int PrevShownTeamTotalScore() const { return State ? State->PrevShownTeamScore : 0; }
    int MaxScore() const;

    // Of the own row on that board.
    int GetCurrentScore(TeamEventLeaderboardType board) const;
    int GetPrevShownOwnScore(TeamEventLeaderboardType board) const;
    int PrevShownOwnIndex(TeamEventLeaderboardType board) const;  // -1 before the first viewing
    void SetLastShownIndex(int index, TeamEventLeaderboardType board);

    // --- The boards ---
    TeamEventLeaderboard& Leaderboard() { return _leaderboard; }
    const TeamCoopLeaderboardData* LeaderboardData() const { return _leaderboard.LeaderboardData(); }
    const TeamCoopLeaderboardEntryData* GetOwnEntry() const;
    const TeamVsTeamLeaderboardEntryData* GetOwnTeamDetails() const;
    base::Async<> SubmitScore();
    base::Async<bool> FetchData();  // true if there is a board to show; once the time is up, only the final one will do
    base::Async<> FetchLeaderboardData(bool silent);  // and ends an episode that has nothing to collect

    // --- Rewards. Each is empty unless it waits to be collected; marking one does not save ---
    bool HasAnyRewardsToCollect() const;
    virtual bool HasMilestoneRewardsToCollect(int /*index*/ = AllMilestones) const { return false; }
    virtual RewardDict GetTeamVsTeamReward() const { return {}; }
    bool HasTeamVsTeamRewardToCollect() const { return RewardsUtility::IsRewardValid(GetTeamVsTeamReward()); }
    RewardDict GetContributionReward() const;
    bool HasContributionRewardToCollect() const { return RewardsUtility::IsRewardValid(GetContributionReward()); }
    bool MarkContributionRewardCollected() { return !std::exchange(State->ContributionRewardCollected, true); }
    bool MarkTeamVsTeamRewardCollected() { return !std::exchange(State->TeamVsTeamRewardCollected, true); }

    // What a place would bring, as the rows show it.
    int PrizePlacesOn(TeamEventLeaderboardType board) const;
    RewardDict GetContributionRewardBasedOnRankIndex(int rankIndex) const;
    virtual RewardDict GetTeamRewardBasedOnRankIndex(int /*rankIndex*/) const { return {}; }

    // --- Texts ---
    std::string MainTitle() const { return TextOf(EventConfig->MainTitleLocTextId); }
    const char* GetFinishedTimerText() const { return HasAnyRewardsToCollect() ? "OPEN_BUTTON_LOC" : "FINISHED_LOC"; }
    const char* GetCompletedTimerText() const {
        return HasAnyRewardsToCollect() ? "OPEN_BUTTON_LOC" : "EVENT_TIMER_COMPLETED_LOC";
    }

protected:
    TeamEvent(TeamEventManager& manager, Row row, const TeamEventKind& kind);

    bool IsReadyToLaunch();
    virtual void Launch() { BeginEpisode(); }
    void BeginEpisode();
    virtual void LoseEpisode() = 0;  // by changing the team while it runs
    virtual void CreateNewTeamEventState();
    int64_t StartOf(const PBGame::PBTeamCoopEventState& state) const override { return state.CurrentStartTimestamp; }
    void OnPutAway() override;
    void OnClockFollowed() override;
    virtual void ProcessNewData(const TeamCoopLeaderboardData& /*data*/) {}
    // The places are decided: the last chest is reached, or the server has told how it ended.
    bool IsDecided() const { return IsLaunched() && (Finished() ? _leaderboard.HasFinalBoard() : Completed()); }
    static RewardDict RewardAt(const std::vector<std::string>& rewards, int index);
    bool DescribeForLiveOps(LiveOpsEvent&) const override { return false; }

    // --- For the leaderboard ---
    friend class TeamEventLeaderboard;
    virtual base::Async<BCTeamEventData> FetchTeamEvent(BrainCloudManager& backend) const = 0;
    virtual base::Async<BCTeamEventData> SubmitTeamEventScore(BrainCloudManager& backend) const = 0;
    int LocalLeaderboardVersion() const {
        return State && State->LocalLeaderboardVersion ? State->LocalLeaderboardVersion : -1;
    }
    void SetSubmittedScore(int score);

    TeamEventManager& Manager;
    const Row EventConfig;

private:
    bool IsInTeam() const;
    void LogRound(const char* suffix, const char* family, bool withScores) const;
    void TakeNewData();

    const TeamEventKind& _kind;
    TeamEventLeaderboard _leaderboard;
};

}  // namespace Zelk
