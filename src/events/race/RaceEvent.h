#pragma once

#include "core/analytics/AnalyticsValue.h"
#include "events/core/family/SavedEvent.h"
#include "events/race/RaceRemoteData.h"
#include "events/race/RaceStage.h"
#include "player/WinStreak.h"
#include "player/wallet/Rewards.h"
#include "protocol/rpc/Races.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class BaseNotifier;
using PBGame::PBRaceEventState;
using RPC::ResultRaceStatus;

// Simple: each won level is a step. Streak: a lost one sends the player back. Collect: see DiscoRushEvent.
ENUM(RaceEventType, Simple, Streak, Collect)

// That race has been launched, released or rebuilt, or has heard from the server.
struct RaceEventUpdateRequest {
    std::string EventUid;
};

// While its schedule runs, the player joins one race after another. A won race leads to the next stage.
class RaceEvent : public SavedEvent<&PBGame::PBPlayer::RaceEventStates> {
public:
    // Throws BadData for a row without stages.
    RaceEvent(TimedEventManager& manager, std::shared_ptr<const RaceGameEventConfig> row);
    void MigrateData(const RaceEvent& former, bool isSamePlayer);

    // --- What it is ---
    RaceEventType Type() const { return _type; }
    int TotalRaceStages() const { return int(_stages.size()); }
    int GetCurrentStageIndex() const { return State ? State->NumberOfRacesPlayed % TotalRaceStages() : -1; }
    const RaceStage& Stage() const { return _stages[std::max(0, GetCurrentStageIndex())]; }
    std::string StageCurrency() const;  // what flies to its icon
    std::string EventNameText() const { return TextOf(_row->NameTextId); }
    std::string StageNameText() const { return TextOf(Stage().Row().NameTextId); }
    std::string CurrentIntroText() const { return TextOf(Stage().Row().IntroTextId); }
    std::string GetIntroTextForPreviouslyLost(int rank) const;
    std::string CurrentMainModalText() const;
    std::string GetStartNotificationTitle() const override;
    std::string GetStartNotificationMessage() const override;

    // --- Its life ---
    bool IsLaunched() const override { return State && State->CurrentStartTimestamp != 0; }
    ResultRaceStatus Status() const { return ResultRaceStatus(State ? State->RaceStatus : 0); }
    bool Joined() const { return State && State->Joined; }
    bool IsRacing() const { return Joined() && Status() == ResultRaceStatus::Active; }
    virtual bool IsEventActive() const;  // scores still count
    bool DoesMyActiveTimeSpanContain(base::Moment moment) const;
    bool NotExpiredByTimeYet() const;
    double GetTimeLeft() const override;  // 0 for last week's, also when this week's could begin
    virtual void ProcessState();          // launches or releases it, when that is due
    void Release();

    // --- How it stands ---
    const RaceRemoteData& CachedRemoteData() const { return _remote; }
    bool RemoteDataLoaded() const { return !_remote.RaceId.empty(); }
    int CurrentScore() const { return State ? State->Score : 0; }
    double GetOwnScoreTimestamp() const { return State ? State->CurrentSubmittedScoreTimestamp : 0; }
    int GetOwnPlace() const { return GetOwnPlaceBeforeDeltaScore(0); }
    int GetOwnPlaceBeforeDeltaScore(int delta) const;
    virtual bool IsFinished() const;
    // Also if its time is up before anybody has reached the goal.
    bool IsOver() const { return IsFinished() || GetTimeLeft() <= 0; }
    // Finished, and the server has said how: nothing is paid or lost before.
    virtual bool HasFinalStandings() const { return IsFinished() && RemoteDataLoaded() && !ShouldSyncScore(); }
    bool IsInPrizePlace() const { return RemoteDataLoaded() && Stage().HasRewardAt(GetOwnPlace() - 1); }
    bool IsWon() const { return IsFinished() && IsInPrizePlace() && UserWonEvent(); }
    bool IsPrizePaid() const { return State && State->Finalized; }  // until the race is left
    bool HasPrizeToClaim() const { return IsWon() && !IsPrizePaid(); }
    bool AlmostWon() const;
    Granted ClaimReward();  // pays and marks; the race is still to be left

    // --- What the player sees ---
    virtual bool ShouldShowIcon() const;
    virtual bool HasResultToTell() const;
    bool ShouldInvite();  // once
    void MarkInvitationShown();
    static bool CanShowInScreen(ScreenType screen) { return !HasAny(ScreenType::PopupCity, screen); }
    int CompareTo(const TimedEvent& other) const override;
    BaseNotifier& Notifier() const;
    int GetLastScoreSeenFor(const std::string& uid) const;
    void HandleAfterSeen(const std::string& ownUid);

    // --- The score: RaceEvent_score.cpp ---
    void AddScore(int score, bool append);
    void SetScore(int score);
    bool IsLastScoreAppend() const { return _isLastScoreAppend; }
    int TakeScoreDeltaToShow() { return State ? std::exchange(State->LastAddedScoreDeltaToShow, 0) : 0; }
    // A streak's score is parked during a level, so that closing the game costs it too.
    void CacheToPenalizableScore();
    void RestorePenalizableScore();
    void ForfeitPenalizableScore();
    bool ResetScore();
    int ScoreAtStake() const;  // a lost level takes so much
    WinStreak<PBRaceEventState> Streak() const {
        return {_row->IsDoubleScoreStreakEnabled ? _row->ScoreMultiplier : ScoreMultipliers(), State.get()};
    }
    MultiplierInfo GetMultiplierInfo(bool includeCurrentAttempt) const override;

    // --- The server: RaceEvent_server.cpp. Each says whether it has succeeded; offline none does ---
    base::Async<bool> TryJoinRace();
    base::Async<bool> TryFetchRaceRemoteData(bool force);  // submits instead, if a score is owed
    void TryFetchDataSilently();
    base::Async<bool> SubmitScore();
    virtual base::Async<bool> LeaveRace();
    void UpdateCachedRemoteDataFromServer(const BCUserRaceData& data);
    bool ShouldSyncScore() const;
    bool FetchingDataNow() const { return _requestsUnderWay > 0; }
    bool IsUnanswered() const { return _isUnanswered; }  // what was asked last, so the server may be ahead
    bool LeaveRaceInProgress() const { return _leaveRaceInProgress; }

protected:
    virtual bool UserWonEvent() const { return CurrentScore() >= Stage().ScoreGoal(); }
    virtual bool IsReadyToRelease() const;
    virtual ResultRaceStatus StatusFrom(const BCUserRaceData& data) const { return ResultRaceStatus(data.raceStatus); }
    virtual void OnJoined() {}  // before the save
    int64_t StartOf(const PBRaceEventState& state) const override { return int64_t(state.CurrentStartTimestamp); }
    void OnPutAway() override;
    void OnClockFollowed() override;
    // The player may have won, and the race stays until that is known and paid: even after a month away.
    bool MayOwePrize() const;
    Granted Pay(const RewardDict& reward, const RewardMark& mark) const;
    bool DescribeForLiveOps(LiveOpsEvent& report) const override;

    std::shared_ptr<const RaceGameEventConfig> _row;

private:
    bool TakesLateScore() const;
    bool OpponentsWonEvent() const { return _remote.CountOpponentsAt(Stage().ScoreGoal()) >= Stage().RewardsCount(); }
    bool IsReadyToLaunch();
    void Launch();
    void UpdateNotifier() const;
    void HandleRemoteDataUpdate();
    void DropScoreThatCameLate();
    bool IsLastRemoteDataFresh() const;
    base::Async<bool> Exchange(base::Async<BCUserRaceData> request);
    void CloseRace();
    int GetBotCountForThisRace() const;
    void LogRaceEvent(const char* item, const AnalyticsParameters& details) const;

    base::Ref<TimedEventManager> _manager;
    RaceEventType _type;
    std::vector<RaceStage> _stages;
    RaceRemoteData _remote;
    std::optional<base::Moment> _lastRemoteDataUpdateTime;
    int _requestsUnderWay = 0;
    bool _shouldSubmitScore = false, _leaveRaceInProgress = false, _isUnanswered = false;
    bool _isLastScoreAppend = false, _shownInSession = false;
};

}  // namespace Zelk
