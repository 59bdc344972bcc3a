// From launch to release, by the periods that the server has announced.
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/IAccountManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

static base::Moment MomentOfUnixSeconds(double seconds) { return base::Moment(std::chrono::seconds(int64_t(seconds))); }

// --- Its time ---

std::optional<Occurrence> CompetitionGameEvent::Period() const {
    const auto next = std::ranges::find_if(_periods, [now = Now()](const auto& period) { return now < period.end; });
    return next == _periods.end() ? std::nullopt : std::optional(*next);
}

base::Moment CompetitionGameEvent::GetLastStartTime() const {
    return MomentOfUnixSeconds(State ? State->EventLaunchUnixUtcTime : 0);
}

base::Moment CompetitionGameEvent::GetLastEndTime() const {
    return MomentOfUnixSeconds(State ? State->EventEndUnixUtcTime : 0);
}

base::Moment CompetitionGameEvent::GetNextStartTime() const {
    const auto next = std::ranges::find_if(_periods, [now = Now()](const auto& period) { return period.start > now; });
    return next == _periods.end() ? base::Moment() : next->start;
}

double CompetitionGameEvent::GetTimeLeft() const {
    return std::max(0.0, std::chrono::duration<double>(GetLastEndTime() - Now()).count());
}

bool CompetitionGameEvent::DoesCurrentTimeSpanContain(base::Moment moment) const {
    return Period() && Period()->Contains(moment);
}

bool CompetitionGameEvent::DoesMyTimeSpanContain(base::Moment moment) const {
    return GetLastStartTime() <= moment && moment < GetLastEndTime();
}

void CompetitionGameEvent::UpdateRemoteData(const BCUserGameEventData& gameDto) {
    const auto add = [this](const TScheduledTime& period) {
        using std::chrono::milliseconds;
        if (!period.StartingAt || !period.EndingAt) return;
        _periods.push_back(
            {base::Moment(milliseconds(*period.StartingAt)), base::Moment(milliseconds(*period.EndingAt))});
    };
    _periods.clear();
    if (gameDto.CurrentPeriod) add(*gameDto.CurrentPeriod);
    std::ranges::for_each(gameDto.Schedule, add);

    if (!AreAnnouncementsOutdated()) {
        _hasAskedForPeriods = false;
    } else if (Connectivity::Reachable && !std::exchange(_hasAskedForPeriods, true)) {
        BDebug::LogWarning(LogCat::General, "No valid period found for {}", Uid());
        AskForPeriods();
    }
    const auto before = std::exchange(_lastPeriod, Period());
    if (Period() != before) OnRemoteDataUpdated.Guarded(*this);
}

// They may also have been made while the clock ran ahead, and then lack the period that runs.
bool CompetitionGameEvent::AreAnnouncementsOutdated() const {
    const base::Moment now = Now();
    return !Period() || (!Period()->Contains(now) && TimedEvent::DoesCurrentTimeSpanContain(now));
}

// A game that has lain in the background for weeks has outlived all that its sign-in told it.
base::Async<> CompetitionGameEvent::AskForPeriods() {
    const auto renewal = Context().Resolve<IAccountManager>()->UpdateLastGameEventDataFor(Uid());
    if (co_await renewal) Manager().ProcessEventStates();
}

// --- Its way ---

bool CompetitionGameEvent::ShouldProcessForLaunch() {
    if (IsLaunched() || !Connectivity::Reachable) return false;
    return Period() != _lastPeriod ||
           (DoesCurrentTimeSpanContain(Now()) && MayBegin() && AvailableForHighestPassedLevel());
}

void CompetitionGameEvent::TryProcessState() {
    if (IsActive() && IsReadyToQualify()) CState().QualifiedToJoin = true;
    GameEventBase::TryProcessState();
    ShowWhatWaitsOnBadge();
    const bool hasJustEnded = std::exchange(_prevStatus, Status()) != GameEventStatus::Ended && IsEnded();
    if (CanFetchData()) TryFetchDataSilently(hasJustEnded);
}

void CompetitionGameEvent::TryProcessSpecialEvent() {
    if (!ShouldAutoSubmit()) return;
    if (IsLaunched() && IsOver() && CurrentScore() == 0 && !IsUpdatingDataNow()) {
        SetStatus(GameEventStatus::Ended);
        Release();
    }
    TryProcessState();  // it may end,
    TryProcessState();  // and then be released
}

void CompetitionGameEvent::TryCompleteRelativeEvent() {
    const bool takesTurns = Scheduling().type == SchedulingType::Relative || Scheduling().type == SchedulingType::Debug;
    if (takesTurns && IsActive() && HasNextBegun()) SetStatus(GameEventStatus::Ended);
}

void CompetitionGameEvent::HandleLaunch() {
    State->CompetitiveState.emplace();
    _remoteDataRequested = _isQualificationAlreadyShown = false;
    _penalizableScorePart = 0;
    MarkRemoteDataStale();
}

void CompetitionGameEvent::HandleExpiration() {
    MarkRemoteDataStale();
    PayUnclaimedGift();
}

// The end may be noticed while the game starts, when there is no window yet.
static base::Async<> ShowAtHome(base::Ref<IContext> game, Granted gift, std::string eventName) {
    const auto screens = game->Resolve<IScreensManager>();
    while (screens && !HasAny(ScreenType::Map, screens->ShownScreen())) co_await base::NextFrame();
    if (screens) game->Resolve<IRewardPresenter>()->Show(std::move(gift), {.SubtitleText = eventName});
}

// Whoever has seen none of its windows since he qualified has not got the gift for that.
void CompetitionGameEvent::PayUnclaimedGift() {
    const RewardDict& reward = Prizes().GetQualificationReward();
    if (reward.empty() || IsQualificationRewardCollected() || !IsQualified()) return;
    if (!ShouldAutoSubmit()) CState().QualifiedToJoin = false;  // he did not know that he had a run to submit
    Transaction gift;
    gift.Earn(reward).AddTag(TransactionTag::GameEvent);
    gift.SetAnalyticsData("game_events", Uid(), "qualification_won");
    ShowAtHome(&Context(), Context().Resolve<Rewards>()->Grant(gift, Once(CState().QualificationRewardCollected)),
               EventConfig().DisplayName);
}

void CompetitionGameEvent::GoOn() {
    if (!IsEnded()) return;
    SetStatus(GameEventStatus::Active);
    Notifier.ResetNotifier();  // it may have promised a prize
    _leaderboard->Reopen();
    MarkRemoteDataStale();
}

bool CompetitionGameEvent::IsReadyToRelease() const {
    if (!State || IsUpdatingDataNow()) return false;
    if (Status() == GameEventStatus::EndRewardCollected) return true;
    if (!IsEnded()) return false;
    // One who has never been in a group has no standings to wait for.
    const bool hasOwnMap = _specialType == SpecialCompetitionEventType::SideMap;
    const bool hasTakenPart = hasOwnMap ? IntroductionAlreadyShown() : IsQualified();
    if (!hasTakenPart || _leaderboard->GetLeaderboardId().empty()) return true;
    return _leaderboard->HasFinalStandings() && !_leaderboard->IsOwnInAnyWinningPlace() &&
           !_leaderboard->HasFailureReward() && !MeInDemotionZone() && !MeInPromotionZone();
}

void CompetitionGameEvent::OnPutAway() {
    State->CurrentScore += std::exchange(_penalizableScorePart, 0);
    _remoteDataRequested = _isQualificationAlreadyShown = false;
    _leaderboard->Release();
    GameEventBase::OnPutAway();
}

// --- The server ---

bool CompetitionGameEvent::IsLastRemoteDataFresh() const {
    constexpr std::chrono::seconds untilDataRefreshNecessity(5);
    return _lastRemoteDataUpdateTime &&
           std::chrono::abs(Now() - *_lastRemoteDataUpdateTime) < untilDataRefreshNecessity;
}

void CompetitionGameEvent::TryFetchDataSilently(bool force) {
    if (IsLaunched() && (force || !_remoteDataRequested) && !IsUpdatingDataNow()) UpdateRemoteDataIfNeeded();
}

void CompetitionGameEvent::UpdateRemoteDataIfNeeded() {
    if (!ShouldUpdateRemoteData(Status())) return;
    const bool isKnown =
        IsEnded() ? _leaderboard->HasFinalStandings() : _remoteDataRequested && IsLastRemoteDataFresh();
    if (isKnown) return;
    if (!CanFetchData()) return RemoteDataUpdated();
    // Asked after the end without a group, the server would put the player into the next period's.
    if (IsEnded() && _leaderboard->GetLeaderboardId().empty()) return;
    _remoteDataRequested = true;
    _leaderboard->FetchItems();
}

// The period has ended while the last reply was on its way, or is about to end by the server's clock.
base::Async<> CompetitionGameEvent::AskForFinalStandings() {
    co_await base::RealSeconds(1);
    if (LacksFinalStandings()) TryFetchDataSilently(true);
}

void CompetitionGameEvent::RemoteDataUpdated() {
    if (LacksFinalStandings() && _leaderboard->IsPlayerDataLoaded() && CanFetchData()) AskForFinalStandings();
    ShowWhatWaitsOnBadge();
    OnRemoteDataUpdated.Guarded(*this);
    TryProcessSpecialEvent();
}

}  // namespace Zelk
