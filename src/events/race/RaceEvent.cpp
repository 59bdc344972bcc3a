/*
 * Moves a race through its life by comparing three things: the saved State, the schedule, and the
 * standings last heard from the server in _remote. ProcessState is the driver: it launches,
 * releases or leaves the race, one step leading to the next. Finish, place and prize are worked
 * out on demand from State and _remote, so nothing derived has to be kept in step. Launch, Release
 * and OnClockFollowed end in HandleRemoteDataUpdate, which refreshes the badge and tells
 * listeners.
 */
#include "events/race/RaceEvent.h"

#include "core/analytics/Analytics.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "events/core/GameEventBase.h"
#include "events/core/family/TimedEventManager.h"
#include "hud/badges/GameNotificationManager.h"
#include "player/InventoryIds.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

// The base reads *row before _row takes the pointer over, and _type must read _row because row is
// empty by then. A type that can't be parsed counts as Simple.
RaceEvent::RaceEvent(TimedEventManager& manager, std::shared_ptr<const RaceGameEventConfig> row)
    : SavedEvent(manager, *row),
      _row(std::move(row)),
      _manager(&manager),
      _type(base::Parse<RaceEventType>(_row->RaceEventType).value_or(RaceEventType::Simple)) {
    for (const auto& [uid, stage] : Config().Get<RaceStageConfig>()) {
        if (stage->RaceEventUid == Uid()) _stages.emplace_back(stage);
    }
    // Stage() indexes this list and GetCurrentStageIndex() divides by its size, so an empty one
    // must not get past here.
    if (_stages.empty()) throw base::BadData("Race configs are missing for event " + Uid());
    // Stages with equal SortOrder keep the order in which the table gave them.
    std::ranges::stable_sort(_stages, {}, [](const RaceStage& stage) { return stage.Row().SortOrder; });
}

// Standings belong to a player, so they pass over only for the same one; the mark that the
// invitation was shown passes over in both cases.
void RaceEvent::MigrateData(const RaceEvent& former, bool isSamePlayer) {
    _shownInSession = former._shownInSession;
    if (!isSamePlayer) return;
    _remote = former._remote;
    _lastRemoteDataUpdateTime = former._lastRemoteDataUpdateTime;
    _isLastScoreAppend = former._isLastScoreAppend;
}

// --- What it is ---

std::string RaceEvent::StageCurrency() const { return InventoryItems::GetRaceEventStageCurrency(Stage().Uid()); }

std::string RaceEvent::GetIntroTextForPreviouslyLost(int rank) const {
    return TextOf(fmt::format("{}_{}", Stage().Row().LossMainModalTextId, rank));
}

std::string RaceEvent::CurrentMainModalText() const {
    if (!IsFinished()) return TextOf(IsOver() ? "RACE_TIME_UP" : Stage().Row().MainModalTextId);
    return TextOf(IsWon() ? Stage().GetVictoryTextId(GetOwnPlace() - 1) : Stage().Row().LossMainModalTextId);
}

static std::string StartNotificationOf(RaceEventType type) {
    if (type == RaceEventType::Collect) return "GE_DISCORUSH_START_NOTIFICATION";
    return type == RaceEventType::Streak ? "GE_FOODCARNIVAL_START_NOTIFICATION" : "GE_RACEEVENT_START_NOTIFICATION";
}

std::string RaceEvent::GetStartNotificationTitle() const { return TextOf(StartNotificationOf(_type) + "_TITLE"); }
std::string RaceEvent::GetStartNotificationMessage() const { return TextOf(StartNotificationOf(_type) + "_MESSAGE"); }

// --- Its life ---

bool RaceEvent::IsEventActive() const {
    // Compares the submitted score, not Score, so reaching the goal locally does not yet end the
    // event.
    return Status() == ResultRaceStatus::Active && GetTimeLeft() > 0 &&
           State->CurrentSubmittedScore < Stage().ScoreGoal() && !OpponentsWonEvent();
}

bool RaceEvent::DoesMyActiveTimeSpanContain(base::Moment moment) const {
    // The start is included and the end is not. With a CloseOffsetInSeconds of 3600 and an end at
    // 18:00, 16:59:59 is inside and 17:00:00 is outside.
    return GetCurrentStartTime() <= moment &&
           moment < GetCurrentEndTime() - std::chrono::seconds(_row->CloseOffsetInSeconds);
}

bool RaceEvent::NotExpiredByTimeYet() const {
    const base::Moment now = Now();
    return GetCurrentStartTime() <= now &&
           now < GetCurrentEndTime() + std::chrono::seconds(_row->ExpirationTimeInSeconds);
}

// Without the 0, a race joined in an earlier run would borrow the time of the current one.
double RaceEvent::GetTimeLeft() const { return Joined() && !RunsNow() ? 0 : TimedEvent::GetTimeLeft(); }

void RaceEvent::ProcessState() {
    // The clock is followed first, because the checks below ask whether the saved run is the
    // current one.
    FollowClock();
    if (RunsNow() && Status() == ResultRaceStatus::Expired) State->RaceStatus = int(ResultRaceStatus::Active);
    if (!RunsNow() && IsReadyToRelease()) Release();  // and the one that runs by now begins
    // This is asked after the release above, so a new run can launch in the same pass. If the
    // level is too low, the chain still ends here and nothing is released.
    if (IsReadyToLaunch()) {
        if (AvailableForHighestPassedLevel()) Launch();
    } else if (State && (State->Uid.IsEmpty() || IsReadyToRelease())) {
        Release();
    } else if (IsPrizePaid()) {
        // The paid mark stays until the race is left, so a later pass tries again.
        LeaveRace();
    }
    UpdateNotifier();
}

bool RaceEvent::IsReadyToLaunch() {
    if (IsLaunched() || !Connectivity::Reachable) return false;
    // A closed race that is still joined may launch again without regard to the active time or
    // MayBegin().
    if (Status() == ResultRaceStatus::Closed) return Joined();
    return Status() <= ResultRaceStatus::Active && ActiveTimeNow() && MayBegin();
}

void RaceEvent::Launch() {
    // An existing record is reused and its NumberOfRacesPlayed is left alone, so the player goes
    // on at the same stage. A non-zero start timestamp is what makes IsLaunched() true.
    if (!State) State = SavedStates().CreateEventState(Uid());
    State->Uid = Uid();
    State->CurrentStartTimestamp = UnixSeconds(GetCurrentStartTime());
    State->FailedAttempts = State->MultiplierStreak = State->MultiplierStreakCached = 0;
    State->RaceStatus = int(ResultRaceStatus::Active);
    PlayerManager().Save();
    HandleRemoteDataUpdate();
}

bool RaceEvent::MayOwePrize() const {
    if (!Joined() || IsPrizePaid() || !IsFinished()) return false;
    // Unsettled standings count as a possible prize. Once they are final, fourth place with three
    // rewards owes nothing.
    return !HasFinalStandings() || IsWon();
}

bool RaceEvent::IsReadyToRelease() const {
    // The check for an owed prize comes before the one for an outdated run, otherwise a new run
    // could wipe out a win that is still unpaid.
    if (!IsLaunched() || !Connectivity::Reachable || MayOwePrize()) return false;
    if (!IsLatest()) return true;
    switch (Status()) {
    case ResultRaceStatus::Unknown:
    case ResultRaceStatus::Expired:
        return true;
    case ResultRaceStatus::Active:
        return !NotExpiredByTimeYet();
    case ResultRaceStatus::Closed:
    case ResultRaceStatus::Stopped:
        return !Joined();
    }
    return false;
}

void RaceEvent::Release() {
    if (!State) return;
    if (RunsNow() && IsPrizePaid()) return void(LeaveRace());  // until the server knows, the record keeps the mark
    // The report reads from State, so it goes out before the record is put away or dropped.
    LogRaceEvent("event_end", {{"race_completed", State->NumberOfRacesPlayed}});
    if (!RunsNow()) {
        PutAway(PeriodStanding::Ended);
    } else {
        if (Joined()) LeaveRace();  // a rush makes room for the next one on the same day
        Drop();
    }
    HandleRemoteDataUpdate();
}

// What was left after its end offers its next race, now that it runs again.
void RaceEvent::OnClockFollowed() {
    if (RunsNow() && !Joined()) State->RaceStatus = int(ResultRaceStatus::Active);
    HandleRemoteDataUpdate();
}

void RaceEvent::OnPutAway() {
    Notifier().ResetNotifier();
    // Empty standings make RemoteDataLoaded() false, so the next run shows no place taken from the
    // old one.
    _remote = {};
    _shouldSubmitScore = false;
}

// --- How it stands ---

int RaceEvent::GetOwnPlaceBeforeDeltaScore(int delta) const {
    // Only the player's own score is wound back; the rivals stand as they do now. With a score of
    // 12 and a delta of 3, it ranks 9 points.
    return _remote.CalculatePlace(CurrentScore() - delta, GetOwnScoreTimestamp());
}

bool RaceEvent::IsFinished() const {
    // Rivals win by filling the rewards: with three rewards, the third rival at the goal finishes
    // the race.
    return UserWonEvent() || OpponentsWonEvent() || Status() == ResultRaceStatus::Stopped;
}

bool RaceEvent::AlmostWon() const {
    const int missing = Stage().ScoreGoal() - CurrentScore();
    // With a goal of 20, scores of 17 to 19 pass and 16 does not; 20 leaves nothing missing and
    // fails too.
    return IsInPrizePlace() && missing >= 1 && missing <= 3;
}

Granted RaceEvent::ClaimReward() {
    if (!HasFinalStandings() || !IsWon()) return {};
    const RewardDict reward = Stage().GetRewardAt(GetOwnPlace() - 1);
    // Places count from 1 and rewards from 0. The mark is tied to Finalized, the field that
    // IsPrizePaid() reads, which lets ProcessState leave the race afterwards.
    return RewardsUtility::IsRewardValid(reward) ? Pay(reward, Once(State->Finalized)) : Granted();
}

Granted RaceEvent::Pay(const RewardDict& reward, const RewardMark& mark) const {
    // This is the label for analytics: second place in stage "s1" gives "s1_top_2".
    const std::string item =
        IsInPrizePlace() ? fmt::format("{}_top_{}", Stage().Uid(), GetOwnPlace()) : "consolation_prize";
    Transaction payment;
    payment.Earn(reward).AddTag(TransactionTag::GameEvent).SetAnalyticsData("game_events", Uid(), item);
    return Context().Resolve<Rewards>()->Grant(std::move(payment), mark);
}

// --- What the player sees ---

bool RaceEvent::ShouldShowIcon() const {
    if (!IsLaunched() || _leaveRaceInProgress) return false;
    if (Status() != ResultRaceStatus::Active && Status() != ResultRaceStatus::Expired) return false;
    // A joined race keeps its icon past the end, while it has not expired or may owe a prize. One
    // not joined loses it as soon as the close offset begins.
    return (Joined() && (NotExpiredByTimeYet() || MayOwePrize())) || DoesMyActiveTimeSpanContain(Now());
}

bool RaceEvent::HasResultToTell() const {
    return Joined() && Connectivity::Reachable && IsFinished() && !IsPrizePaid();
}

bool RaceEvent::ShouldInvite() {
    if (Joined() || !ShouldShowIcon() || State->WasIntroduced) return false;
    // Asking uses up the invitation for this session, so the conditions above must come first: a
    // call while the icon is hidden costs nothing.
    return !std::exchange(_shownInSession, true);
}

void RaceEvent::MarkInvitationShown() {
    if (!State || Joined()) return;
    State->WasIntroduced = true;
    PlayerManager().Save();
}

// The rush comes last; otherwise the race in which the player is further ahead comes first.
int RaceEvent::CompareTo(const TimedEvent& otherEvent) const {
    const auto* other = dynamic_cast<const RaceEvent*>(&otherEvent);
    if (!other) return -1;
    const auto order = [](const RaceEvent& race) {
        // Smaller pairs come first, and false sorts before true. The share is negated so that 15
        // of 20 (-0.75) comes before 5 of 10 (-0.5).
        return std::pair(race._type == RaceEventType::Collect, -double(race.CurrentScore()) / race.Stage().ScoreGoal());
    };
    return (order(*this) > order(*other)) - (order(*this) < order(*other));
}

BaseNotifier& RaceEvent::Notifier() const { return Context().Resolve<GameNotificationManager>()->EventLeaf(Uid()); }

void RaceEvent::UpdateNotifier() const {
    if (!IsLaunched()) return;
    if (HasPrizeToClaim()) return Notifier().SetNotifier(1, int(Stage().GetRewardAt(GetOwnPlace() - 1).size()));
    // Standings that are not loaded count as known, so their absence alone raises no badge. This
    // method only sets badges; HandleAfterSeen and OnPutAway reset them.
    const bool isPlaceKnown = !RemoteDataLoaded() || GetOwnPlace() == State->LastShownPlace;
    if (!Joined() || !isPlaceKnown || !ActiveTimeNow()) Notifier().SetNotifier(1);
}

void RaceEvent::HandleRemoteDataUpdate() {
    // The badge goes first, so that listeners to the message find it up to date.
    UpdateNotifier();
    Context().Resolve<MessageDispatcher>()->TriggerEvent(RaceEventUpdateRequest{Uid()});
}

int RaceEvent::GetLastScoreSeenFor(const std::string& uid) const {
    const int* score = State ? State->LastShownScore.Find(uid) : nullptr;
    // A rival not seen before starts from 0.
    return score ? *score : 0;
}

void RaceEvent::HandleAfterSeen(const std::string& ownUid) {
    Notifier().ResetNotifier();
    if (!State) return;
    State->WasIntroduced = true;
    if (Joined()) {
        // UpdateNotifier compares against this place, so the badge stays down until the place
        // changes.
        State->LastShownPlace = GetOwnPlace();
        for (const BCOpponentData& rival : _remote.OpponentStates) State->LastShownScore[rival.uid] = rival.score;
        State->LastShownScore[ownUid] = CurrentScore();
    }
    // A waiting prize puts the badge back that was reset above, since looking at the race does not
    // claim it.
    if (HasPrizeToClaim()) UpdateNotifier();
    PlayerManager().Save();
}

// --- Reports ---

int RaceEvent::GetBotCountForThisRace() const {
    return int(std::ranges::count_if(_remote.OpponentStates, GameEventBase::IsBot, &BCOpponentData::uid));
}

bool RaceEvent::DescribeForLiveOps(LiveOpsEvent& report) const {
    if (_remote.OpponentStates.empty()) return false;
    report.gameEventUid = Stage().Uid();
    report.eventId = _remote.RaceId;
    report.bots = GetBotCountForThisRace();
    // The player is not among the opponents, hence the 1: four opponents with three bots make two
    // humans.
    report.humans = int(_remote.OpponentStates.size()) - report.bots + 1;
    report.score = CurrentScore();
    report.rank = GetOwnPlace();
    return true;
}

void RaceEvent::LogRaceEvent(const char* item, const AnalyticsParameters& details) const {
    AnalyticsParameters parameters{{"category", "race_event"}, {"family", Uid()}, {"item", item}};
    for (const auto& [name, value] : details) parameters.Set(name, value);
    Analytics::LogEvent({"game_events", parameters});
}

}  // namespace Zelk
