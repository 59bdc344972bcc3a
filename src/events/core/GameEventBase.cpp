/*
 * Carries one event from launch through expiry to release, and answers questions about its order,
 * icon and announcements. TryProcessState drives it: it follows the clock, then takes at most one
 * of the branches for release, launch or expiry. Launch fills the saved State, EventExpired moves
 * its status on, and Release puts it away; the manager hears of launch and release. State is null
 * while nothing is saved for the event, so what reads it checks for that or relies on its caller.
 */
#include "events/core/GameEventBase.h"

#include "base/Format.h"
#include "core/device/Connectivity.h"
#include "core/log/ClassName.h"
#include "events/core/GameEventManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

// The base class is built before the members, so it reads the row before the pointer to it is
// moved away.
GameEventBase::GameEventBase(std::shared_ptr<const GameEventConfig> eventConfig, GameEventManager& manager)
    : SavedEvent(manager, *eventConfig), _eventConfig(std::move(eventConfig)), _gameEventManager(&manager) {}

bool GameEventBase::IsBot(std::string_view userId) {
    constexpr std::string_view mask = "......b.-..b.-.b.-.b.-..........b.";
    // A dot in the mask accepts any character, while the others must match exactly. The search
    // slides along the id, so a fit in the middle counts too, and an id shorter than the mask
    // never fits.
    const auto fits = [](char letter, char wanted) { return wanted == '.' || letter == wanted; };
    return !std::ranges::search(userId, mask, fits).empty();
}

GameEventStateProxy GameEventBase::StateProxy() const {
    return GameEventStateProxy(PlayerManager().Player()->PlayerDO());
}

void GameEventBase::TryProcessState() {
    FollowClock();
    // This comes round on each pass while a launched event still runs, so an override of GoOn must
    // bear being called repeatedly.
    if (IsLaunched() && !IsOver()) GoOn();
    const bool isKnownStatus = !base::NameOf(Status()).empty();
    // A saved status number without a name is released as well, or the event would be stuck in a
    // state that no branch handles.
    if (IsReadyToRelease() || !isKnownStatus) {
        Release();
    } else if (IsReadyToLaunch(Status())) {
        const bool isOpen = DoesCurrentTimeSpanContain(Now()) && MayBegin();
        if (isOpen && Connectivity::Reachable && AvailableForHighestPassedLevel()) Launch();
    } else if (IsActive() && IsOver()) {
        EventExpired();
    }
    // Asked after the branches, so that it sees the State they leave behind.
    if (WaitingToBeNotified()) Notifier.SetNotifier(1);
}

void GameEventBase::Launch() {
    const auto state = State ? StateProxy().GetEventState(Uid()) : StateProxy().CreateEventState(Uid());
    if (!state) return BDebug::LogError(LogCat::General, "Fail to launch {}", Uid());
    // Only a state with status None may start. The check comes before State is assigned, so a
    // refused launch changes nothing in this object.
    if (const auto status = GameEventStatus(state->Status); status != GameEventStatus::None) {
        return BDebug::LogError(LogCat::General, "Can not launch event because it already has status {}",
                                base::ToText(status));
    }
    State = state;
    State->JustStarted = State->WaitingForShowcase = true;
    State->LocalLeaderboardVersion = -1;
    SetStatus(GameEventStatus::Active);
    SetScore(0);
    State->EventLaunchUnixUtcTime = UnixSeconds(GetCurrentStartTime());
    State->EventEndUnixUtcTime = UnixSeconds(GetCurrentEndTime());
    State->MultiplierStreak = State->MultiplierStreakCached = State->FailedAttempts = 0;
    // The kind adds its own data before the save, so both are stored together. The manager is told
    // last, when listeners can read a complete state.
    HandleLaunch();
    PlayerManager().Save();
    Manager().OnLaunch(*this);
}

void GameEventBase::EventExpired() {
    // The status goes first, because HandleExpiration and IsReadyToRelease may depend on it. An
    // event that is not ready to release, such as one with a reward to collect, stops here and
    // keeps its state.
    SetStatus(GetExpirationStatus());
    HandleExpiration();
    if (!IsReadyToRelease()) return;
    ShouldBeReleased = true;
    // Where the kind holds back, ShouldBeReleased stays set and the manager's LookForDueEvents
    // picks it up later.
    if (ShouldReleaseOnExpire()) Release();
}

void GameEventBase::Release() {
    TriggerLiveOpsEvent("end");
    if (!State) return;
    // Payment is asked about first, so an event that is both paid and over is put away as Paid.
    // One that is neither is dropped.
    if (IsEndPaid()) {
        PutAway(PeriodStanding::Paid);
    } else if (IsOver()) {
        PutAway(PeriodStanding::Ended);
    } else {
        Drop();
    }
    Manager().OnRelease(*this);
}

void GameEventBase::OnPutAway() {
    ShouldBeReleased = false;
    LastAddedScoreToShow = 0;
    Notifier.ResetNotifier();
}

void GameEventBase::OnClockFollowed() { State ? Manager().OnLaunch(*this) : Manager().OnRelease(*this); }

void GameEventBase::MigrateData(GameEventBase& other) {
    // Only the unsaved fields need carrying over, since both objects share the saved ones through
    // State.
    if (State != other.State) return;  // that was another player's
    LastAddedScoreToShow = other.LastAddedScoreToShow;
    ShouldBeReleased = other.ShouldBeReleased;
}

// The further one first, then all before a mayor's, then the one that ends sooner.
int GameEventBase::CompareTo(const TimedEvent& other) const {
    const auto* event = dynamic_cast<const GameEventBase*>(&other);
    if (!event) return -1;
    const auto rankOf = [](const GameEventBase& ranked) {
        // The status is negated so that a higher one sorts first, and false sorts before true,
        // which puts mayors last. With equal status and kind, 100 seconds left comes before 200.
        return std::tuple(-int(ranked.Status()), ranked.GameplayType() == GameEventGameplayType::Mayor,
                          ranked.GetTimeLeft());
    };
    const auto own = rankOf(*this), theirs = rankOf(*event);
    return own < theirs ? -1 : own > theirs;
}

MultiplierInfo GameEventBase::GetMultiplierInfo(bool includeCurrentAttempt) const {
    return {Streak().IsActive(), Streak().LowestMultiplier(), Streak().Multiplier(includeCurrentAttempt)};
}

float GameEventBase::TimeProgress() const {
    // The length is in seconds: 2 days make 172800, and with 43200 left the progress is 0.75.
    const float length = float(_eventConfig->DurationInDays) * 86400;
    return (length - float(GetTimeLeft())) / length;
}

GameEventCurrencyFlowData GameEventBase::GetCurrencyFlowAnalyticsData() const {
    BDebug::LogError(LogCat::General, "GetCurrencyFlowAnalyticsData not implemented for {}", ClassName(typeid(*this)));
    return {};
}

bool GameEventBase::DescribeForLiveOps(LiveOpsEvent& report) const {
    report.score = CurrentScore();
    return State != nullptr;
}

bool GameEventBase::ShouldShowHudIcon() const {
    if (ShouldNeverShowHudIcon()) return false;
    switch (Status()) {
    case GameEventStatus::Active:
    case GameEventStatus::Accomplished:
    case GameEventStatus::AccomplishedZereruvorevViewed:
    case GameEventStatus::Ended:
        return true;
    case GameEventStatus::AccomplishmentRewardCollected:
        // Once the reward is collected, the icon stays only for as long as the event's time runs.
        return ActiveTimeNow();
    default:
        return false;
    }
}

bool GameEventBase::ShouldBeAutoShown(const std::function<bool()>& condition) const {
    // The null check must come before the condition, because the one for qualification reads State
    // directly. In debug mode a launched event shows itself whatever its condition says.
    if (ShouldNeverAutoShow() || !State) return false;
    return (IsLaunched() && Manager().GetMetaConfig().GameEventDebugMode) || condition();
}

bool GameEventBase::ShouldStartAnnouncementBeAutoShown() const {
    return ShouldBeAutoShown([this] { return ShouldShowIntroduction(); });
}

bool GameEventBase::ShouldQualificationAnnouncementBeAutoShown() const {
    return ShouldBeAutoShown([this] { return State->WaitingForShowcase; });
}

bool GameEventBase::ShouldEndAnnouncementBeAutoShown() const {
    return ShouldBeAutoShown([this] { return WaitingToShowResult(); });
}

std::string GameEventBase::GetEndNotificationMessage() const {
    return base::Format(TextOf("GAME_EVENT_END_NOTIFICATION_MESSAGE"), ShortNameText());
}

void GameEventBase::MarkClean() {
    if (!State) return BDebug::LogError(LogCat::General, "State {} is not supposed to have null state", Uid());
    // If WaittingToBeNotified stayed set, the next TryProcessState would light the notifier again.
    State->WaittingToBeNotified = State->JustStarted = State->WaitingForShowcase = false;
    // With no delta, PreviousTotalScore equals the current score: 30 with a delta of 10 gave 20
    // before, and gives 30 now.
    State->LastAddedScoreDelta = 0;
    Notifier.ResetNotifier();
}

}  // namespace Zelk
