#pragma once

#include "events/competition/CompetitionEventLeaderboard.h"
#include "events/core/GameEventBase.h"

namespace Zelk {

// None: the score is a run that a lost level wipes, and the player decides when to submit it. Casual and SideMap: the
// score is a total, which is submitted by itself.
ENUM(SpecialCompetitionEventType, None, WeeklyLeaderboard, Casual, SideMap);
ENUM(CompetitionEventAvailableAction, None, Submit);

// A league competition: the player qualifies, competes with a group on the server, and at the end of the period is paid
// by place and moves between the leagues. The periods are the server's. Events with a map of their own derive from it.
class CompetitionGameEvent : public GameEventBase {
public:
    CompetitionGameEvent(std::shared_ptr<const GameEventConfig> eventConfig, GameEventManager& manager);

    base::Event<GameEventBase&> OnRemoteDataUpdated;  // its list or its period has changed

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::Competition; }
    SpecialCompetitionEventType SpecialType() const { return _specialType; }
    bool ShouldAutoSubmit() const;
    CompetitionEventLeaderboard& EventLeaderboard() const { return *_leaderboard; }
    const CompetitionRewardsContainer& Prizes() const { return _competitionRewards; }
    bool IsEnded() const { return Status() == GameEventStatus::Ended; }

    // --- Qualifying. None of these saves ---
    int QualificationTarget() const { return _compEventConfig->QualificationTarget; }
    int QualificationProgress() const;  // won levels for a Casual one, else the score
    int QualificationLastGain() const;
    bool IsReadyToQualify() const;
    bool IsQualified() const override { return Saved().QualifiedToJoin; }  // takes part, told of it or not
    bool IsQualificationRewardCollected() const { return Saved().QualificationRewardCollected; }
    bool HasQualificationToTell() const { return IsActive() && IsQualified() && !IsQualificationRewardCollected(); }
    bool IntroductionAlreadyShown() const { return Saved().IntroductionAlreadyShown; }
    bool InfoAlreadyShown() const { return Saved().InfoAlreadyShown; }
    void MarkIntroDone();
    virtual void MarkIntroRead() { MarkIntroDone(); }  // it was closed, whether the player takes part or not
    void MarkInfoShown();
    void MarkQualificationShown() { _isQualificationAlreadyShown |= IsReadyToQualify(); }
    float ProgressRatio() const override;
    float ProgressRatioLastDelta() const override;

    // --- Score ---
    void AddScore(int delta, bool append) override;
    bool TakesScore() const override { return IsActive() && !IsOver(); }
    void DebugSetScore(int score) override;
    int GenerateScore(Stage stage) const override;
    bool IsLastScoreAppend = false;
    // During a level the run is set aside, so that closing the game loses it too. What was submitted is out of danger.
    void CachePenalizablePart();
    void RestorePenalizablePart();
    int ScoreThatWouldBeLost() const {
        return ShouldAutoSubmit() ? 0 : _penalizableScorePart + CurrentScore() - _leaderboard->SubmittedRun();
    }
    void ResetScore();
    CompetitionEventAvailableAction GetCurrentAction() const;
    // A run that beats the submitted one is lost when the time is up. Shortly before the player is told.
    bool HasRunToSubmit() const;
    bool IsRunInDanger() const;

    // --- Standing ---
    League CachedLeague() const { return _leaderboard->CurrentLeague(); }
    League BestReachedLeague() const { return StateProxy().GetBestLeague(Uid()); }
    const EventLeaderboardItems* CachedOpponents() const;  // after the release the last ones; null if there are none
    int GetPrizePlaceCount() const { return Prizes().GetPlaceCountForLeague(CachedLeague()); }
    bool MeInRestartZone() const { return CachedLeague() == League::Fire && _leaderboard->IsOwnInAnyWinningPlace(); }
    bool MeInPromotionZone() const { return CachedLeague() != League::Fire && _leaderboard->IsInPromotionZone(); }
    bool MeInDemotionZone() const { return CachedLeague() != League::Silver && _leaderboard->IsInDemotionZone(); }
    // The id of the line under the list, and its argument, which may be empty.
    std::pair<std::string, std::string> GetHintTextId(bool submitJustEnded) const;

    // --- What the player has seen. -1: nothing in this league yet ---
    int GetLastScoreShownInCurrentLeague() const;
    void SetLastScoreShownInCurrentLeague(int score);  // saves
    int GetLastRankShownInCurrentLeague() const;
    void SetLastRankShownInCurrentLeague(int rank);
    int GetLastScoreSeenFor(const std::string& userUid) const;  // 0 for one not seen
    void SetLastScoreSeenFor(const std::string& userUid, int score);

    // --- Its reward ---
    bool IsWon() const override;
    bool IsReadyToCollect() const override { return false; }
    RewardDict ClaimReward() override;  // for qualifying; after the end for the place, and the league changes
    void MarkRewardCollectedIfNeeded();
    GameEventRewardLocParams GetCurrentRewardLocalizationParams() const override;
    std::string GetCurrentRewardFollowingNarrativeId() const override;
    GameEventCurrencyFlowData GetCurrencyFlowAnalyticsData() const override;

    // --- Its way ---
    void TryProcessState() override;
    void TryProcessSpecialEvent();  // one that submits by itself ends without a word if it has no score
    void TryCompleteRelativeEvent();
    bool ShouldProcessForLaunch() override;
    // Until the server has told which period runs, the one in hand goes on to its end.
    bool IsOver() const override { return !ActiveTimeNow() || HasNextBegun(); }
    bool IsReadyToRelease() const override;
    void MigrateData(GameEventBase& other) override;

    // --- The server ---
    void UpdateRemoteData(const BCUserGameEventData& gameDto) override;
    void UpdateRemoteDataIfNeeded() override;
    void TryFetchDataSilently(bool force) override;
    bool IsUpdatingDataNow() const { return _leaderboard->UpdatingData(); }

    // --- Its time ---
    base::Moment GetCurrentStartTime() const override { return Period().value_or(Occurrence()).start; }
    base::Moment GetCurrentEndTime() const override { return Period().value_or(Occurrence()).end; }
    base::Moment GetLastStartTime() const override;
    base::Moment GetLastEndTime() const override;
    base::Moment GetNextStartTime() const override;
    base::Moment GetNextEndTime() const override { return IsLaunched() ? GetLastEndTime() : GetCurrentEndTime(); }
    double GetTimeLeft() const override;
    bool DoesCurrentTimeSpanContain(base::Moment moment) const override;
    bool DoesMyTimeSpanContain(base::Moment moment) const override;

    // --- How it shows itself ---
    bool CanShowInScreen(ScreenType screen) const override { return !HasAny(ScreenType::PopupCity, screen); }
    bool ShouldShowIntroduction() const override { return IsActive() && !IntroductionAlreadyShown(); }
    virtual bool ShouldAutoShowInfo() const { return !InfoAlreadyShown(); }
    bool ShouldQualificationAnnouncementBeAutoShown() const override;
    bool HoldsUpNext() const;  // what it has brought is not collected, and the next running has come
    bool WaitingToShowResult() const override;
    GameEventNarrativeIds CurrentNarrativeIds() const override;
    std::pair<std::string, std::string> GetDialogueHeader() const override;
    std::optional<League> GetDialogueLeague() const override;
    std::optional<League> GetVictoryLeague() const override { return CachedLeague(); }
    std::string GetStartNotificationTitle() const override;
    std::string GetStartNotificationMessage() const override;
    std::string GetEndNotificationMessage() const override;

protected:
    virtual bool CanFetchData() const { return IsReadyToQualify(); }
    void HandleLaunch() override;
    GameEventStatus GetExpirationStatus() const override { return GameEventStatus::Ended; }
    void HandleExpiration() override;
    bool ShouldReleaseOnExpire() const override { return false; }
    void GoOn() override;
    bool IsEndPaid() const override { return Status() == GameEventStatus::EndRewardCollected; }
    void OnPutAway() override;
    void SetScore(int score) override;
    bool DescribeForLiveOps(LiveOpsEvent& report) const override;

    const PBGame::PBCompetitiveGameEventState& Saved() const;  // nothing is set in it while there is no state
    PBGame::PBCompetitiveGameEventState& CState();             // throws without a state
    void MarkRemoteDataStale() { _lastRemoteDataUpdateTime.reset(); }

private:
    friend class CompetitionEventLeaderboard;
    void RemoteDataUpdated();
    void UpdateLastRemoteDataSyncTime() { _lastRemoteDataUpdateTime = Now(); }
    bool IsLastRemoteDataFresh() const;
    bool LacksFinalStandings() const { return IsEnded() && !_leaderboard->HasFinalStandings(); }

    std::optional<Occurrence> Period() const;  // the one that runs, or else comes
    bool HasNextBegun() const { return DoesCurrentTimeSpanContain(Now()) && !IsLatest(); }
    bool AreAnnouncementsOutdated() const;
    base::Async<> AskForPeriods();
    base::Async<> AskForFinalStandings();

    void MoveBetweenLeagues();
    void PayUnclaimedGift();
    void ShowWhatWaitsOnBadge();
    std::string TextWithName(const std::string& textId) const;

    std::shared_ptr<const CompetitionGameEventConfig> _compEventConfig;
    SpecialCompetitionEventType _specialType = SpecialCompetitionEventType::None;
    CompetitionRewardsContainer _competitionRewards;
    std::shared_ptr<CompetitionEventLeaderboard> _leaderboard = std::make_shared<CompetitionEventLeaderboard>();

    std::vector<Occurrence> _periods;  // as the server has announced them, in their order
    std::optional<Occurrence> _lastPeriod;
    std::optional<base::Moment> _lastRemoteDataUpdateTime;
    GameEventStatus _prevStatus = GameEventStatus::Missing;
    int _penalizableScorePart = 0;
    bool _remoteDataRequested = false, _hasAskedForPeriods = false, _isQualificationAlreadyShown = false;
};

// For windows, which keep a uid. Null if it is gone, or is no competition.
CompetitionGameEvent* FindCompetition(const IContext& context, const std::string& eventUid);
// For countdowns: 0 once it has ended or is gone.
std::function<double()> SecondsLeftOf(const IContext& context, std::string eventUid);

}  // namespace Zelk
