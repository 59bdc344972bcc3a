/*
 * Joins, refreshes, scores and leaves a race on the server. The requests go through Exchange,
 * which hands the reply to UpdateCachedRemoteDataFromServer; that one books the joining or
 * leaving, replaces the cached standings and saves. A score that is still to be sent takes the
 * place of a plain fetch, since its reply brings the standings too.
 */
#include "events/race/RaceEvent.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/collections/CleanFields.h"
#include "events/core/family/TimedEventManager.h"
#include "level/LevelHelper.h"
#include "player/IPlayerManager.h"
#include "player/ISaveArrival.h"

namespace Zelk {

static float GetHighestLevelSortOrder(const TimedEventManager& manager) {
    const std::string& passed = manager.HighestPassedLevelUid();
    return passed.empty() ? 0 : LevelHelper::GetLevelSortOrder(manager.Config(), passed);
}

base::Async<bool> RaceEvent::TryJoinRace() {
    if (!IsLaunched() || !MayAskServer()) co_return false;
    // Forgotten before asking, so that after a lost reply the next fetch does not take the old
    // data for fresh.
    _lastRemoteDataUpdateTime.reset();
    auto exchange = Exchange(Context().Resolve<BrainCloudManager>()->Send(
        Backend::JoinRaceEvent, Uid(), Stage().Uid(), GetHighestLevelSortOrder(*_manager), PeriodVersion()));
    const bool isAnswered = co_await exchange;
    // An answer alone is not enough: the server may reply without having let the player in, and
    // Exchange also returns true for a reply about another period.
    if (!isAnswered || !Joined()) co_return false;
    LogRaceEvent("race_start", {{"bot_no", GetBotCountForThisRace()}});
    LogInteraction("race_event", Uid(), "race_start");
    TriggerLiveOpsEvent("start");
    co_return true;
}

// Not while a streak's score is parked: the rivals would see a fall that has not happened.
bool RaceEvent::ShouldSyncScore() const {
    if (!Joined() || State->PenalizedScore > 0) return false;
    // After the end only a higher score is worth sending. While the event is active a lower one
    // goes out as well, such as the 0 after a lost streak.
    if (!IsEventActive()) return TakesLateScore() && State->Score > State->CurrentSubmittedScore;
    return _shouldSubmitScore || State->Score != State->CurrentSubmittedScore;
}

bool RaceEvent::IsLastRemoteDataFresh() const {
    const auto& technical = _manager->GetMetaConfig().RaceTechnicalConfig;
    // A finished race without final standings is never fresh, so its result is asked for again on
    // each fetch.
    if (!technical || !_lastRemoteDataUpdateTime || (IsFinished() && !HasFinalStandings())) return false;
    // The absolute difference also makes data stale when the clock has been moved back by more
    // than the limit.
    return std::chrono::abs(Now() - *_lastRemoteDataUpdateTime) <
           std::chrono::seconds(technical->SecondsUntilDataRefreshNecessity);
}

base::Async<bool> RaceEvent::TryFetchRaceRemoteData(bool force) {
    if (!IsLaunched()) co_return false;
    if (ShouldSyncScore()) co_return co_await SubmitScore();
    if (!force && IsLastRemoteDataFresh()) co_return true;
    if (!MayAskServer()) co_return false;
    auto exchange =
        Exchange(Context().Resolve<BrainCloudManager>()->Send(Backend::FetchRaceEvent, Uid(), PeriodVersion()));
    co_return co_await exchange;
}

void RaceEvent::TryFetchDataSilently() {
    if (!FetchingDataNow()) TryFetchRaceRemoteData(true);
}

base::Async<bool> RaceEvent::SubmitScore() {
    if (!IsLaunched()) co_return false;
    // If the server may not be asked now, the flag stays up, and ShouldSyncScore has the score
    // sent later.
    _shouldSubmitScore = !MayAskServer();
    if (_shouldSubmitScore) co_return false;
    auto exchange = Exchange(Context().Resolve<BrainCloudManager>()->Send(
        Backend::SubmitRaceEventScore, Uid(), State->Score, GetHighestLevelSortOrder(*_manager), PeriodVersion()));
    _shouldSubmitScore = !co_await exchange;
    co_return !_shouldSubmitScore;
}

base::Async<bool> RaceEvent::LeaveRace() {
    if (!MayAskServer() || _leaveRaceInProgress) co_return false;
    _lastRemoteDataUpdateTime.reset();
    // Set before the first wait, so that a second call in the meantime returns false.
    _leaveRaceInProgress = true;
    // Once the prize is paid, the server may forget the race only after the save has arrived. If
    // it does not arrive, no request goes out and the player stays in the race.
    const bool mayBeForgotten = !IsPrizePaid() || co_await Context().Resolve<ISaveArrival>()->UntilSaveArrived();
    bool hasLeft = false;
    if (mayBeForgotten) {
        auto exchange =
            Exchange(Context().Resolve<BrainCloudManager>()->Send(Backend::LeaveRaceEvent, Uid(), PeriodVersion()));
        hasLeft = co_await exchange;
    }
    _leaveRaceInProgress = false;
    if (hasLeft && !RunsNow()) ProcessState();
    HandleRemoteDataUpdate();
    co_return hasLeft;
}

// Every reply is the whole race. One that finds the event released, or launched anew, is none of its business.
base::Async<bool> RaceEvent::Exchange(base::Async<BCUserRaceData> request) {
    const auto askedFor = State;
    std::optional<BCUserRaceData> reply;
    _requestsUnderWay++;
    _isUnanswered = false;
    // Only a BackendError becomes false here; callers handle a cancelled request themselves.
    try {
        reply = co_await request;
    } catch (const BackendError& error) {  // the backend's client has logged it
        _isUnanswered = error.IsUnanswered();
    }
    _requestsUnderWay--;
    if (!reply || State != askedFor) co_return false;
    UpdateCachedRemoteDataFromServer(*reply);
    co_return true;
}

// Joining and leaving are booked here, so that they also hold if only the next login tells of them.
void RaceEvent::UpdateCachedRemoteDataFromServer(const BCUserRaceData& data) {
    // A reply that names no period is taken to be about this one.
    const bool isAboutThis = !data.CurrentPeriod || data.CurrentPeriod->VersionId == PeriodVersion();
    if (!IsLaunched() || !isAboutThis) return;
    // Compared before State->Joined is overwritten below.
    const bool joins = data.joined && !Joined();

    const base::Hold oneSave = PlayerManager().HoldSaves();
    // Must run before _remote is replaced, because the closing report reads the old standings and
    // join time.
    if (Joined() && !data.joined) CloseRace();
    _remote = {data.raceId, data.joinedTimestamp, data.opponents, data.IsFinal};
    _lastRemoteDataUpdateTime = Now();
    State->Joined = data.joined;
    State->RaceStatus = int(StatusFrom(data));
    State->CurrentSubmittedScore = data.ownScore;
    State->CurrentSubmittedScoreTimestamp = data.ownScoreTimestamp;
    if (joins) {
        // A newly joined race starts from the server's score. In a running one the local score
        // stays, as it may be ahead of what has been submitted.
        State->Score = data.ownScore;
        OnJoined();
    }
    DropScoreThatCameLate();
    PlayerManager().Save();
    HandleRemoteDataUpdate();
}

void RaceEvent::CloseRace() {
    // Read first, since the fields that tell of the win may be cleaned below.
    const bool isWon = IsPrizePaid() || IsWon();
    if (RemoteDataLoaded()) {
        LogRaceEvent("race_end", {{"rank", GetOwnPlace()},
                                  {"result", isWon},
                                  {"level_passed", CurrentScore()},
                                  {"race_time", int(UnixSeconds(base::Clock::ServerNow())) - _remote.JoinTimestamp},
                                  {"bot_no", GetBotCountForThisRace()}});
        TriggerLiveOpsEvent("end");
    }
    CleanFields(*State, PBRaceEventState::LeaveRace);
    State->Finalized = _shouldSubmitScore = false;
    // A race that was not won keeps its introduction mark and does not add to the number of races
    // played.
    if (!isWon) return;
    State->NumberOfRacesPlayed++;
    State->WasIntroduced = _shownInSession = false;  // the next one invites again
}

}  // namespace Zelk
