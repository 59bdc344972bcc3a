// From launch to release, by the periods that the server has announced.
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "player/IAccountManager.h"

namespace Zelk {

static base::Moment MomentOfUnixSeconds(double seconds) { return base::Moment(std::chrono::seconds(int64_t(seconds))); }

static int UnixMinutes(base::Moment moment) { return int(moment.time_since_epoch() / std::chrono::minutes(1)); }

// --- Its time ---

std::optional<Occurrence> CompetitionGameEvent::Period() const {
    return _periods.empty() ? std::nullopt : std::optional(_periods.front());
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
    return Period() && Period()->Contains(moment) && !HasBeenPlayed(*Period());
}

bool CompetitionGameEvent::DoesMyTimeSpanContain(base::Moment moment) const {
    return GetLastStartTime() <= moment && moment < GetLastEndTime();
}

// A date that is moved back brings no period a second time. One that was far ahead by mistake is forgiven.
bool CompetitionGameEvent::HasBeenPlayed(const Occurrence& period) const {
    constexpr std::chrono::days remembered(90);
    const int lastPlayed = StateProxy().GetPersistentInteger(LastPeriodKey());
    return UnixMinutes(period.start) <= lastPlayed && lastPlayed < UnixMinutes(period.start + remembered);
}

void CompetitionGameEvent::UpdateRemoteData(const BCUserGameEventData& gameDto) {
    const auto before = Period();
    const auto add = [this](const TScheduledTime& period) {
        using std::chrono::milliseconds;
        if (!period.StartingAt || !period.EndingAt) return;
        _periods.push_back(
            {base::Moment(milliseconds(*period.StartingAt)), base::Moment(milliseconds(*period.EndingAt))});
    };
    _periods.clear();
    if (gameDto.CurrentPeriod) add(*gameDto.CurrentPeriod);
    std::ranges::for_each(gameDto.Schedule, add);
    DropFinishedPeriods();

    if (Period()) {
        _hasAskedForPeriods = false;
    } else if (Connectivity::Reachable && !std::exchange(_hasAskedForPeriods, true)) {
        BDebug::LogWarning(LogCat::General, "No valid period found for {}", Uid());
        AskForPeriods();
    }
    if (Period() != before) OnRemoteDataUpdated.Guarded(*this);
}

void CompetitionGameEvent::DropFinishedPeriods() {
    std::erase_if(_periods, [now = Now()](const Occurrence& period) { return period.end <= now; });
}

// A game that has lain in the background for weeks has outlived all that its sign-in told it.
base::Async<> CompetitionGameEvent::AskForPeriods() {
    const auto renewal = Context().Resolve<IAccountManager>()->UpdateLastGameEventDataFor(Uid());
    if (co_await renewal) Manager().ProcessEventStates();
}

// --- Its way ---

bool CompetitionGameEvent::ShouldProcessForLaunch() const {
    if (!Period() || IsLaunched() || !Connectivity::Reachable) return false;
    const base::Moment now = Now();
    return (Period()->end <= now || DoesCurrentTimeSpanContain(now)) && AvailableForHighestPassedLevel();
}

void CompetitionGameEvent::TryProcessState() {
    GameEventBase::TryProcessState();
    ShowWhatWaitsOnBadge();
    const bool hasJustEnded = std::exchange(_prevStatus, Status()) != GameEventStatus::Ended && IsEnded();
    if (CanFetchData()) TryFetchDataSilently(hasJustEnded);
}

void CompetitionGameEvent::TryProcessSpecialEvent() {
    if (!ShouldAutoSubmit()) return;
    const bool isOver = IsEnded() || (IsActive() && GetTimeLeft() < 1);
    if (isOver && CurrentScore() == 0 && !IsUpdatingDataNow()) {
        SetStatus(GameEventStatus::Ended);
        Release();
    }
    TryProcessState();  // it may end,
    TryProcessState();  // and then be released
}

void CompetitionGameEvent::TryCompleteRelativeEvent() {
    const bool takesTurns = Scheduling().type == SchedulingType::Relative || Scheduling().type == SchedulingType::Debug;
    if (takesTurns && IsActive() && DoesTimeWindowMissed()) SetStatus(GameEventStatus::Ended);
}

void CompetitionGameEvent::HandleLaunch() {
    State->CompetitiveState.emplace();
    _remoteDataRequested = _isQualificationAlreadyShown = false;
    _penalizableScorePart = 0;
    MarkRemoteDataStale();
}

void CompetitionGameEvent::HandleExpiration() { MarkRemoteDataStale(); }

bool CompetitionGameEvent::IsReadyToRelease() const {
    if (!State || IsUpdatingDataNow()) return false;
    if (Status() == GameEventStatus::EndRewardCollected) return true;
    if (!IsEnded()) return false;
    // One who has never been in a group has no standings to wait for.
    if (!IntroductionAlreadyShown() || _leaderboard->GetLeaderboardId().empty()) return true;
    if (!IsQualified() && _specialType != SpecialCompetitionEventType::SideMap) return true;
    return _leaderboard->HasFinalStandings() && !_leaderboard->IsOwnInAnyWinningPlace() &&
           !_leaderboard->HasFailureReward() && !MeInDemotionZone() && !MeInPromotionZone();
}

void CompetitionGameEvent::Release() {
    TriggerLiveOpsEvent("end");
    if (State && !IsActive()) StateProxy().SetPersistentInteger(LastPeriodKey(), UnixMinutes(GetLastStartTime()));
    DropFinishedPeriods();
    _leaderboard->Release();
    GameEventBase::Release();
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

void CompetitionGameEvent::RemoteDataUpdated() {
    // The period has ended while this reply was on its way.
    if (LacksFinalStandings() && _leaderboard->IsPlayerDataLoaded() && CanFetchData()) TryFetchDataSilently(true);
    ShowWhatWaitsOnBadge();
    OnRemoteDataUpdated.Guarded(*this);
    TryProcessSpecialEvent();
}

}  // namespace Zelk
