/*
 * Keeps the weekly tournament in the player's saved data: joins a week that the backend reports as
 * running, adds trophies to its score and pays the player's place once it is over.
 * GetWeeklyLeaderboardConfigAsync turns an Inactive week into an Active one; past its end time it
 * is Ended, until EndCurrentWeeklyLeaderboard puts it away in the ledger. Trophies are saved first
 * and posted afterwards, and OnBoardArrived compares the saved score with the board to post what
 * is missing. Closing a week needs its final board, which FetchFinalBoard asks for and
 * OnBoardArrived records.
 */
#include "social/ranks/boards/WeeklyLeaderboardManager.h"

#include <cmath>

#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "config/tables/Events.h"
#include "config/tables/Social.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "hud/rewards/IRewardPresenter.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/ranks/windows/WeeklyEventCongrats.h"

namespace Zelk {

SERVICE(WeeklyLeaderboardManager);

void WeeklyLeaderboardManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _backend = context.Resolve<BrainCloudManager>();
}

// Nothing is cached: the call goes to the current player's data, so a write through the reference
// is part of what Save stores. The player and the week's state must exist by then.
PBGame::WeeklyLeaderboardState& WeeklyLeaderboardManager::State() const {
    return *_playerManager->Player()->PlayerDO().WeeklyLeaderboardState;
}

PeriodLedger WeeklyLeaderboardManager::Ledger() const { return PeriodLedger(_playerManager->Player()->PlayerDO()); }

LeaderboardManager& WeeklyLeaderboardManager::Leaderboards() const { return *_context->Resolve<LeaderboardManager>(); }

bool WeeklyLeaderboardManager::IsOnline() const { return Connectivity::Reachable && _backend->IsAuthenticated(); }

// --- The week ---

bool WeeklyLeaderboardManager::IsWeeklyTournamentUnlocked() const {
    return Leaderboards().IsTrophiesUnlocked() &&
           !_context->Resolve<ILockManager>()->IsLocked("weekly_tournament", LockItemType::Quests);
}

// Time left, running periods and ledger lookups are measured by this one clock, so the configured
// offset moves them all together.
base::Moment WeeklyLeaderboardManager::GetCurrentUtcDateTime() const {
    return base::Clock::ServerNow() +
           std::chrono::seconds(_config->GetDefault<WeeklyLeaderboardConfig>()->DebugLocalTimeOffsetInSeconds);
}

bool WeeklyLeaderboardManager::HaveJoinedSomePeriod() const { return State().EndTimeOfLastJoinedPeriod != 0; }

double WeeklyLeaderboardManager::GetTimeLeft() const {
    const double now = double(GetCurrentUtcDateTime().time_since_epoch().count());
    // End and now are in milliseconds, the result in seconds. With no week joined the end is 0,
    // which gives 0 here and makes ActiveTimeNow false.
    return std::max(0.0, (State().EndTimeOfLastJoinedPeriod - now) / 1000);
}

bool WeeklyLeaderboardManager::ContainsNow(const BrainCloudLeaderboardConfig& config) const {
    const std::string& rotation = config.RotationType;
    // Another rotation type counts as not running, so RunningStart gives 0 and such a week is not
    // joined.
    if (rotation != "DAILY" && rotation != "WEEKLY" && rotation != "ADHOC") {
        BDebug::LogError(LogCat::Scheduling, "Unhandled leaderboard rotation type: {}", rotation);
        return false;
    }
    return config.CurrentPeriod && ContainsTime(*config.CurrentPeriod, GetCurrentUtcDateTime());
}

int64_t WeeklyLeaderboardManager::RunningStart() const {
    return _bcConfig && ContainsNow(*_bcConfig) ? _bcConfig->CurrentPeriod->StartingAt / 1000 : 0;
}

// The state has only its end.
static int64_t StartOf(const PBGame::WeeklyLeaderboardState& week) {
    // Milliseconds go in and seconds come out: an end of 1,700,000,000,000 gives 1,700,000,000 -
    // 604,800 = 1,699,395,200. The ledger files the week under this start.
    return int64_t(week.EndTimeOfLastJoinedPeriod / 1000) - std::chrono::seconds(std::chrono::weeks(1)).count();
}

bool WeeklyLeaderboardManager::FollowClock() {
    const int64_t now = GetCurrentUtcDateTime().time_since_epoch() / std::chrono::seconds(1);
    const double before = State().EndTimeOfLastJoinedPeriod;
    // A week in hand that has not begun yet, as after the clock was set back, rests in the ledger.
    // The lookup below may then find one that fits the present.
    if (HaveJoinedSomePeriod() && StartOf(State()) > now) PutAway(PBGame::PeriodStanding::Resting);
    if (!HaveJoinedSomePeriod()) {
        const auto week = Ledger().TakeUp<PBGame::WeeklyLeaderboardState>(WeeklyLeaderboardUid, now, RunningStart());
        if (week) TakeInHand(*week);
    }
    // A known configuration whose period does not run now is dropped, so this reports true once
    // and not again at each call.
    const bool isNextDue = !HaveJoinedSomePeriod() && _bcConfig && !ContainsNow(*_bcConfig);
    if (isNextDue) _bcConfig.reset();
    // The end time tells one week from another. If it is the same as before, nothing is saved and
    // Changed stays silent.
    if (State().EndTimeOfLastJoinedPeriod == before) return isNextDue;
    _playerManager->Save();
    Changed.Guarded();
    return true;
}

void WeeklyLeaderboardManager::PutAway(PBGame::PeriodStanding standing) {
    // The ledger must take the state before TakeInHand empties it. The configuration and the
    // repair mark belong to the old week and go with it. Saving is left to the caller.
    if (HaveJoinedSomePeriod()) Ledger().LayAside(WeeklyLeaderboardUid, StartOf(State()), standing, State());
    _bcConfig.reset();
    _lastRepairedScore = 0;
    TakeInHand({});
}

// The row of wins is the player's own. Only a lost level ends it, whichever week is in hand.
void WeeklyLeaderboardManager::TakeInHand(PBGame::WeeklyLeaderboardState week) {
    // The last line overwrites State(), so the streak is copied out of it first. Even an empty
    // week clears the score and keeps the streak.
    week.FailedWinAttempts = State().FailedWinAttempts;
    week.MultiplierStreak = State().MultiplierStreak;
    week.MultiplierStreakCached = State().MultiplierStreakCached;
    State() = std::move(week);
}

WeeklyLeaderboardStatus WeeklyLeaderboardManager::Status() const {
    using enum WeeklyLeaderboardStatus;
    // A joined week is judged by its own end time, so this works offline too. With none joined, a
    // running week that the ledger knows as paid is not offered a second time.
    if (HaveJoinedSomePeriod()) return ActiveTimeNow() ? Active : Ended;
    return RunningStart() != 0 && !Ledger().IsPaid(WeeklyLeaderboardUid, RunningStart()) ? Inactive : OutOfBounds;
}

bool WeeklyLeaderboardManager::DebugMode() const { return _config->GetDefault<WeeklyLeaderboardConfig>()->DebugMode; }

std::string WeeklyLeaderboardManager::GetWeeklyLeaderboardUidForBrainCloud() const {
    // In debug mode this gives "weeklyleaderboard_debug". The ledger uses the plain uid in both
    // modes.
    return std::string(WeeklyLeaderboardUid) + (DebugMode() ? "_debug" : "");
}

RotatingLeaderboardPeriodParams WeeklyLeaderboardManager::ParamsLastJoinedPeriod() const {
    // The end is stored as a double, and casting one beyond the range of int64_t is undefined,
    // hence the clamp before the cast.
    return {int64_t(std::clamp(State().EndTimeOfLastJoinedPeriod, 0.0, 1e18)),
            State().TournamentCodeOfLastJoinedPeriod};
}

// A save from the server may have joined no week although the configuration is known, so both are asked.
base::Async<bool> WeeklyLeaderboardManager::GetWeeklyLeaderboardConfigAsync() {
    FollowClock();
    if (_bcConfig && HaveJoinedSomePeriod()) co_return true;
    if (!IsOnline()) co_return false;
    const std::vector<std::string> ids{GetWeeklyLeaderboardUidForBrainCloud()};
    BCLeaderboardConfigs configs;
    try {
        configs = co_await _backend->Send(Backend::GetLeaderboardConfig, ids);
    } catch (const BackendError&) {
        co_return false;
    }
    const BrainCloudLeaderboardConfig* config = configs.Find(ids.front());
    // For a joined week the configuration is kept even if its period does not run now; otherwise
    // it must run. The answer is true either way, because the backend has replied.
    if (!config || !_context || !(HaveJoinedSomePeriod() || ContainsNow(*config))) co_return true;
    _bcConfig = *config;
    // Now that the running start is known, the ledger may hand back this very week, for example
    // with trophies from CountForNextWeek. It is then joined already, and the rest is skipped.
    FollowClock();
    if (HaveJoinedSomePeriod() || Status() != WeeklyLeaderboardStatus::Inactive) co_return true;

    // Inactive implies that RunningStart found a current period, so it can be read here. The
    // pointer leads into the local configs, so it stays valid even when FollowClock resets
    // _bcConfig.
    State().EndTimeOfLastJoinedPeriod = double(config->CurrentPeriod->EndingAt);
    State().TournamentCodeOfLastJoinedPeriod = {};
    if (!config->TConfigs.empty())
        State().TournamentCodeOfLastJoinedPeriod = config->TConfigs.begin()->second.TConfigCode;
    _playerManager->Save();
    Changed.Guarded();
    co_return true;
}

// --- The score ---

int WeeklyLeaderboardManager::WeeklyTrophiesScore() const { return State().CurrentScore; }

WeeklyLeaderboardManager::WeeklyStreak WeeklyLeaderboardManager::Streak() const {
    const auto settings = _config->GetDefault<WeeklyLeaderboardConfig>();
    // The streak works on State() through a pointer, so what one Streak() object changes, the next
    // one sees. With the setting off it gets an empty set of multipliers.
    return {settings->DoubleScoreStreakEnabled ? settings->ScoreMultiplier : ScoreMultipliers(), &State()};
}

int WeeklyLeaderboardManager::CountWin() {
    // The win is added before the multiplier is read, so it counts towards its own trophies.
    Streak().AddWin();
    return AddTrophies(Streak().Multiplier(false));
}

int WeeklyLeaderboardManager::AddTrophies(int trophies) {
    if (trophies < 1) return 0;
    // Trophies won after the end go to the following week. The week in hand stays Ended, so the
    // next line returns 0 for them.
    if (Status() == WeeklyLeaderboardStatus::Ended) CountForNextWeek(trophies);
    if (Status() != WeeklyLeaderboardStatus::Active) return 0;
    State().LastAddedScoreDelta = trophies;
    // The sum is made in 64 bits and capped at INT_MAX, so it cannot wrap to a negative score.
    State().CurrentScore = int(std::min<int64_t>(int64_t(State().CurrentScore) + trophies, INT_MAX));
    _playerManager->Save();
    Changed.Guarded();
    // Offline the trophies are saved but reported as 0. A later board from the server shows the
    // gap, and OnBoardArrived posts it.
    if (!IsOnline()) return 0;
    Submit(trophies);
    return trophies;
}

// A week may run already while the last one is still to be closed. Until then it rests in the ledger.
void WeeklyLeaderboardManager::CountForNextWeek(int trophies) {
    constexpr double length = std::chrono::milliseconds(std::chrono::weeks(1)).count();
    const double end = State().EndTimeOfLastJoinedPeriod,
                 now = double(GetCurrentUtcDateTime().time_since_epoch().count());
    PBGame::WeeklyLeaderboardState next;
    // Steps in whole weeks to the first end after now. Two days after the end, floor(2/7) + 1 = 1
    // week is added; nine days after it, floor(9/7) + 1 = 2. Both give an end five days ahead.
    next.EndTimeOfLastJoinedPeriod = end + (std::floor((now - end) / length) + 1) * length;
    next.TournamentCodeOfLastJoinedPeriod = State().TournamentCodeOfLastJoinedPeriod;
    const int64_t start = StartOf(next);
    // If the ledger already holds that week, its earlier trophies are kept and the new ones are
    // added to them.
    if (const auto known = Ledger().TakeUp<PBGame::WeeklyLeaderboardState>(WeeklyLeaderboardUid, 0, start))
        next = *known;
    next.CurrentScore += trophies;
    Ledger().LayAside(WeeklyLeaderboardUid, start, PBGame::PeriodStanding::Resting, next);
    _playerManager->Save();
}

// The backend adds what is posted. With the total beside it, a post that arrives twice counts once.
base::Async<> WeeklyLeaderboardManager::Post(int trophies) {
    // The total is read when Post is called, so the score must have been raised before. A score of
    // 12 gives {"total":12,"weekEnd":...}.
    return _backend->PostScoreToLeaderboard(GetWeeklyLeaderboardUidForBrainCloud(), trophies,
                                            fmt::format(R"({{"total":{},"weekEnd":{}}})", WeeklyTrophiesScore(),
                                                        ParamsLastJoinedPeriod().endTimeOfLastJoinedPeriod));
}

base::Async<> WeeklyLeaderboardManager::Submit(int trophies) {
    auto post = Post(trophies);
    bool hasArrived = true;
    // While a post is underway a board may lack its trophies, so OnBoardArrived holds back its
    // repair until the count is 0 again.
    _postsUnderway++;
    try {
        co_await post;
    } catch (const BackendError&) {
        hasArrived = false;
        // Clearing the mark lets the next board from the server repair this same total.
        _lastRepairedScore = 0;
    }
    _postsUnderway--;
    if (hasArrived && _context) Leaderboards().ReloadAllData(true);
}

base::Async<> WeeklyLeaderboardManager::SubmitLateTrophies() {
    if (Status() != WeeklyLeaderboardStatus::Ended || HasFinalBoard() || WeeklyTrophiesScore() < 1) co_return;
    auto post = Post(WeeklyTrophiesScore());
    try {
        co_await post;
    } catch (const BackendError& error) {
        // A post that was refused with an answer ends quietly here. One without an answer goes on
        // to the caller, since nobody knows whether it was counted.
        if (error.IsUnanswered()) throw;
    }
}

int WeeklyLeaderboardManager::OwnScoreOn(const BCPlayerLeaderboardData& board) const {
    const auto own = std::ranges::find(board.Leaderboard, _backend->ProfileId(), &BCPlayerLeaderboardEntry::PlayerId);
    // A player who is not on the board counts as 0, and so does a negative score.
    return own == board.Leaderboard.end() ? 0 : std::max(own->Score, 0);
}

void WeeklyLeaderboardManager::OnBoardArrived(const BCPlayerLeaderboardData& board, bool isFromServer) {
    // This comes before the check for Active because an ended week needs its payouts and the mark
    // of its final board most of all.
    _payouts.UpdateRewards(board.PayoutRules, RewardMultiplier());
    _endOfFinalBoard = board.IsFinal ? State().EndTimeOfLastJoinedPeriod : 0;
    if (Status() != WeeklyLeaderboardStatus::Active) return;

    const int counted = OwnScoreOn(board);
    State().LastAddedScoreDelta = 0;
    // The higher score wins: a board that knows more, for example from another device, raises the
    // local one.
    if (counted > WeeklyTrophiesScore()) {
        State().CurrentScore = counted;
        Changed.Guarded();
    }
    // What was won offline, or lost on the way.
    const int missing = WeeklyTrophiesScore() - counted;
    if (missing < 1 || !isFromServer || _postsUnderway > 0) return;
    // With 15 trophies here and 12 on the board, 3 are posted and 15 is remembered. Another board
    // that still says 12 posts nothing, until the total changes or a post fails.
    if (std::exchange(_lastRepairedScore, WeeklyTrophiesScore()) != WeeklyTrophiesScore()) Submit(missing);
}

// --- The prize ---

int WeeklyLeaderboardManager::RewardMultiplier() const {
    const auto event = _config->Get<GameEventConfig>(WeeklyLeaderboardUid);
    return event ? std::max(event->RewardMultiplier, 1) : 1;
}

bool WeeklyLeaderboardManager::HasFinalBoard() const {
    // Comparing end times keeps the final board of an earlier week from deciding this one. The 0
    // that stands for no final board cannot match, since an Ended week has an end other than 0.
    return Status() == WeeklyLeaderboardStatus::Ended && _endOfFinalBoard == State().EndTimeOfLastJoinedPeriod;
}

base::Async<> WeeklyLeaderboardManager::FetchFinalBoard() {
    if (Status() != WeeklyLeaderboardStatus::Ended || HasFinalBoard() || !IsOnline()) co_return;
    co_await Leaderboards().ReloadWeeklyData(true);
}

void WeeklyLeaderboardManager::EndCurrentWeeklyLeaderboard() {
    constexpr LeaderboardFilter week = LeaderboardFilter::PlayersWeekly;
    if (!HasFinalBoard() || !Connectivity::Reachable) return;
    // The place must be read before ResetWeeklyData below. Without data it is 0, for which
    // GetRewardFor gives an empty reward.
    const int place = Leaderboards().HasData(week) ? Leaderboards().GetOwnPlayerRankPosition(week) : 0;
    const WeeklyPayouts::Reward reward = _payouts.GetRewardFor(place);
    const auto closeWeek = [this](PBGame::PeriodStanding standing) {
        Leaderboards().ClearLastSeenRanks(LeaderboardFilter::PlayersWeekly);
        PutAway(standing);
        return true;
    };
    if (reward.empty()) {
        closeWeek(PBGame::PeriodStanding::Ended);
        _playerManager->Save();
    } else {
        Transaction prize;
        prize.Earn(reward).AddTag(TransactionTag::WeeklyLeaderboard);
        prize.SetAnalyticsData("game_events", "weekly_leaderboard",
                               LeaderboardFilterTypes::CategoryToAnalyticsItem(week, place));
        // The week is put away as Paid by the callback handed to Grant, and not here, which ties
        // the closing to the granting. Status later asks the ledger for that mark.
        ShowReward(_context->Resolve<Rewards>()->Grant(std::move(prize),
                                                       [&] { return closeWeek(PBGame::PeriodStanding::Paid); }),
                   place);
    }
    Leaderboards().ResetWeeklyData();
    _context->Resolve<MessageDispatcher>()->TriggerEvent(LeaderboardMadeDirty{});
    Changed.Guarded();
    Leaderboards().ReloadWeeklyData(false);
}

base::Async<> WeeklyLeaderboardManager::ShowReward(Granted prize, int place) {
    const ModalEnd end = co_await ShowWeeklyEventCongrats(*_context, true, place);
    // The grant was made before this call, so leaving here skips just the presentation. The
    // context is tested again because it may be gone after the wait.
    if (end != ModalEnd::Closed || !_context) co_return;
    _context->Resolve<IRewardPresenter>()->Show(
        std::move(prize), {.TitleText = "ANNOUNCEMENT_REWARD_TITLE", .SubtitleText = "ANNOUNCEMENT_REWARD_SUBTITLE"});
}

}  // namespace Zelk
