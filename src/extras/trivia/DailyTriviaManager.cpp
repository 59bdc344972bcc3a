/*
 * Chooses the question of the day, decides when to offer it and pays for the right answer. Refresh
 * puts the table in order, hears the server's last word and then applies the local schedule; both
 * sources end in SetCurrent, which fetches pictures and raises the notifier. The start date, seed,
 * given answers and streak live in the player's record, so the cycle carries on after a restart.
 * Order, current question and its day are rebuilt from that record and must be set before
 * IsAnswered is asked.
 */
#include "extras/trivia/DailyTriviaManager.h"

#include "backend/connectivity/TimeManager.h"
#include "base/Days.h"
#include "config/tables/Events.h"
#include "core/analytics/events/CurrencyFlowEvent.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/collections/ListExtensions.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/HudDoors.h"
#include "logic/locks/ILockManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/PeriodLedger.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensManager.h"

#include <cmath>

namespace Zelk {

SERVICE(DailyTriviaManager);

static constexpr const char* ledgerUid = "dailytrivia";

// Whole-number division drops the fraction of a second: 1999 becomes 1.
static double UnixSecondsOf(base::Moment moment) { return double(moment.time_since_epoch().count() / 1000); }

void DailyTriviaManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _images.Init(context);
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        // Just the order is rebuilt; the current question stays until the next refresh.
        if (update.Has<DailyTriviaConfig>()) UpdateTriviaOrder();
    });
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this,
                                                            [this](ScreenType, ScreensController*) { Refresh(); });
    context.Resolve<IAccountManager>()->TriviaUpdated.Add(this, &DailyTriviaManager::SetCurrentTriviaUidFromServer);
}

void DailyTriviaManager::Refresh() {
    // StartFreshTriviaCycle is what writes a seed, so a record with one already runs on the local
    // schedule.
    if (Record().DailyTriviaSeed > 0) Record().IsLocalDailyTrivia = true;
    // Has to precede the local choice, which picks from this list by position.
    UpdateTriviaOrder();
    if (const auto& told = _context->Resolve<IAccountManager>()->LastTrivia()) SetCurrentTriviaUidFromServer(*told);
    CalculateCurrentTriviaLocally();
    // Read last, because the local choice may restart the cycle and with it the count of days.
    _refreshedOn = GetTotalDaysSinceTriviaStart();
}

// Only the server says that a day has come, and its last word may be hours old.
void DailyTriviaManager::RefreshOnNewDay() {
    constexpr double secondsBetweenQuestions = 60;
    const bool seemsNew = !IsDebugEnabled && DayAt(base::Clock::ServerNow()) > GetTotalDaysSinceTriviaStart();
    if (seemsNew && base::Clock::Time() >= _nextTimeCheck) {
        _nextTimeCheck = base::Clock::Time() + secondsBetweenQuestions;
        _context->Resolve<TimeManager>()->ReadServerTimeAgain();
    }
    if (GetTotalDaysSinceTriviaStart() != _refreshedOn) Refresh();
}

// A reference into the player's own record: writing through it changes the player at once, while
// saving is a separate step.
PBGame::PBPlayer& DailyTriviaManager::Record() const {
    return _context->Resolve<IPlayerManager>()->Player()->PlayerDO();
}
bool DailyTriviaManager::IsLocked() const {
    return _context->Resolve<ILockManager>()->IsLocked("dailytrivia", LockItemType::Other);
}
bool DailyTriviaManager::IsLocallyScheduled() const { return Record().IsLocalDailyTrivia; }
// A clock that was wrong may bring another question to a day that has had one.
bool DailyTriviaManager::IsAnswered() const {
    // The uid settles the usual case. The ledger also catches a payment within half a day of this
    // day's start, for when the question has changed but the day has not.
    return _current && (Record().UsedDailyTriviaUids.contains(_current->Uid) ||
                        PeriodLedger(Record()).WasPaidWithin(ledgerUid, DayStart(), SecondsOfADay() / 2));
}
// Gives 0 both for no recorded answer and for the first answer, so ask IsAnswered before relying
// on it.
int DailyTriviaManager::AnswerIndex() const {
    const int* answer = _current ? Record().UsedDailyTriviaUids.Find(_current->Uid) : nullptr;
    return answer ? *answer : 0;
}
int DailyTriviaManager::Streak() const { return Record().DailyTriviaStreak; }
double DailyTriviaManager::CycleStartDate() const { return Record().DailyTriviaStartDate; }

// --- Which question ---

// The cycle starts and runs by one clock. The server's last word keeps a player from turning the date for coins.
base::Moment DailyTriviaManager::Now() const {
    return IsDebugEnabled ? base::Clock::Now() : _context->Resolve<TimeManager>()->LastServerTime();
}

// Starting at 22:00 local time makes later questions change at that hour, whenever the player
// began. In debug mode the cycle starts at this very moment.
double DailyTriviaManager::GetDailyTriviaStartDate() const {
    return UnixSecondsOf(IsDebugEnabled ? Now() : base::LatestLocal(std::chrono::hours(22), Now()));
}

int DailyTriviaManager::GetTotalDaysSinceTriviaStart() const { return DayAt(Now()); }

// Day 0 is the first: 1.5 days after the start gives 1. Outside debug mode the fraction is cut
// towards zero, so half a day before the start is still day 0, where floor would give -1. The
// clamp keeps the number within an int, even with a start date of 0.
int DailyTriviaManager::DayAt(base::Moment moment) const {
    const double days = (UnixSecondsOf(moment) - CycleStartDate()) / SecondsOfADay();
    return int(std::clamp(IsDebugEnabled ? std::floor(days) : days, -1e9, 1e9));
}

// Uses the day on which the current question was set, not today, so an answer given after the day
// has turned is booked to the question's own day.
int64_t DailyTriviaManager::DayStart() const {
    return int64_t(CycleStartDate()) + int64_t(SecondsOfADay()) * _dayOfCurrent;
}

void DailyTriviaManager::UpdateTriviaOrder() {
    _orderedTrivias.clear();
    for (const auto& [uid, trivia] : _config->Get<DailyTriviaConfig>()) _orderedTrivias.push_back(trivia);
    // The shuffle depends on the order it is given, so sorting first lets the same seed and table
    // bring back the same cycle in every session.
    std::ranges::stable_sort(_orderedTrivias, {}, &DailyTriviaConfig::Day);
    if (Record().DailyTriviaSeed > 0) Shuffle(_orderedTrivias, Record().DailyTriviaSeed);
}

void DailyTriviaManager::CalculateCurrentTriviaLocally() {
    if (IsLocked() || !IsLocallyScheduled()) return;
    // A cycle that begins in days to come is left from a clock that ran ahead.
    if (CycleStartDate() == 0 || GetTotalDaysSinceTriviaStart() < 0) {
        Record().DailyTriviaStartDate = GetDailyTriviaStartDate();
        _context->Resolve<IPlayerManager>()->Save();
    }
    // An empty list must stop here, since front() below needs at least one question.
    if (_orderedTrivias.empty()) return base::LogError("0 number of daily trivia, none will  be scheduled");
    // With 30 questions the days run from 0 to 29, and day 30 begins a new cycle.
    if (GetTotalDaysSinceTriviaStart() >= std::ssize(_orderedTrivias)) StartFreshTriviaCycle();
    // A day of 25 hours, when summer time ends, can put even a fresh cycle at its second day.
    SetCurrent(GetRemainingTrivias(GetTotalDaysSinceTriviaStart()).front());
}

void DailyTriviaManager::StartFreshTriviaCycle() {
    Record().DailyTriviaStartDate = GetDailyTriviaStartDate();
    // Starts at 1 because 0 means that no shuffled cycle has been started.
    Record().DailyTriviaSeed = base::Random::Shared().Range(1, 100000);
    // Otherwise the questions of the new cycle would still count as answered.
    Record().UsedDailyTriviaUids.clear();
    // Needs the new seed, so it comes after it is stored.
    UpdateTriviaOrder();
    _context->Resolve<IPlayerManager>()->Save();
}

void DailyTriviaManager::SetCurrentTriviaUidFromServer(const TriviaFromServer& told) {
    // Once the schedule is local, the server's choice no longer counts.
    if (IsLocallyScheduled()) return;
    // Hands the choice over to the local schedule; the flag must be set first, or
    // CalculateCurrentTriviaLocally would return at once.
    if (told.ResetTrivia) {
        Record().IsLocalDailyTrivia = true;
        StartFreshTriviaCycle();
        return CalculateCurrentTriviaLocally();
    }
    if (const Trivia trivia = _config->Get<DailyTriviaConfig>(told.CurrentTrivia)) return SetCurrent(trivia);
    if (!told.CurrentTrivia.empty()) {
        base::LogError("Couldn't find trivia provided from server with uid {}", told.CurrentTrivia);
    }
    // Without a usable uid the former question stays, and its notifier is raised again if it is
    // still open.
    UpdateNotifier();
}

void DailyTriviaManager::SetCurrent(Trivia trivia) {
    _current = std::move(trivia);
    // Set together with the question, since UpdateNotifier asks IsAnswered, which reads this day
    // through DayStart.
    _dayOfCurrent = GetTotalDaysSinceTriviaStart();
    _images.TryToLoadImagesFor(*_current);
    UpdateNotifier();
}

void DailyTriviaManager::UpdateNotifier() {
    if (!_current || IsAnswered()) return;
    _context->Resolve<GameNotificationManager>()->Leaf("DailyTrivia").SetNotifier(1);
    _context->Resolve<MessageDispatcher>()->TriggerEvent(TriviaShowRequested{});
}

std::vector<DailyTriviaManager::Trivia> DailyTriviaManager::GetRemainingTrivias(int triviaDay) const {
    if (_orderedTrivias.empty()) return {};
    // The clamp keeps at least the last question in the result: with 30 of them, day 35 starts at
    // index 29 and a negative day at 0.
    return {_orderedTrivias.begin() + std::clamp(triviaDay, 0, int(_orderedTrivias.size()) - 1), _orderedTrivias.end()};
}

// --- Asking it ---

bool DailyTriviaManager::ShouldShowHud(ScreenType currentScreen) const {
    const ScreenType screens = ScreenType::SideMapScreen | ScreenType::MayorScreen | ScreenType::EpisodeScreen;
    return HasAny(currentScreen, screens) && _current && !IsLocked() && !IsAnswered();
}

bool DailyTriviaManager::ShouldAutoShow(ScreenType currentScreen) const {
    // ShouldShowHud has already made sure that there is a current question. Once shown, it does
    // not pop up by itself again, though the HUD may still offer it.
    return ShouldShowHud(currentScreen) && _lastShownTrivia != _current->Uid;
}

base::Async<> DailyTriviaManager::Show(bool autoPopup) {
    if (!_current) co_return base::LogError("Attempt to show not initialized trivia");
    // A full streak is dropped at the next opening and not when it is reached, so the answer page
    // can still show it complete.
    if (Streak() >= MaxStreak) Record().DailyTriviaStreak = 0;
    if (autoPopup) {
        LogInteraction("auto_popups", "daily_trivia", _current->Uid);
        TapOnAutoPopups::AwaitLogs({"daily_trivia_clicks", "daily_trivia_close"});
    }
    // Noted before the wait, so that ShouldAutoShow is already false while the modal is open.
    _lastShownTrivia = _current->Uid;
    _context->Resolve<GameNotificationManager>()->Leaf("DailyTrivia").ResetNotifier();
    const auto modals = _context->Resolve<IModalsBuilder>();
    co_await modals->Open(ModalsType::DailyTrivia, modals->ModeFromHere());
}

base::Async<> DailyTriviaManager::ShowBeforeStore(bool autoPopup) {
    // Copied into the coroutine so that nothing is read through this object after the wait; the
    // check below covers a context that has gone meanwhile.
    const base::Ref<IContext> context = _context;
    co_await Show(autoPopup);
    if (context) VisitStore(*context, {});
}

void DailyTriviaManager::Answer(int answer) {
    if (!_current || IsAnswered()) return;
    // Answer 0 is the right one. At a streak of 2 it gives 3, and a base reward of 100 pays 300; a
    // wrong answer sets the streak to 0 and pays nothing, but still passes through Grant, where
    // the answer is recorded.
    const int streak = answer == 0 ? Streak() + 1 : 0;
    Transaction reward;
    for (const auto& [currency, amount] : BaseReward()) reward.Earn(currency, amount * streak);
    reward.SetAnalyticsData("daily_trivia", CurrencyFlow::GetFromStreak(streak), _current->Uid)
        .AddTag(TransactionTag::DailyTrivia);
    _context->Resolve<Rewards>()->Grant(reward, [&] {
        Record().UsedDailyTriviaUids[_current->Uid] = answer;
        Record().DailyTriviaStreak = streak;
        // Booked under the start of the question's day, which IsAnswered looks up later.
        PeriodLedger(Record()).MarkPaid(ledgerUid, DayStart());
        return true;
    });
    Analytics::LogEvent(DailyTriviaEngagementEvent(_current->Uid, streak, answer == 0));
    DailyTriviaAnswered.Guarded();
}

// --- For testers ---

void DailyTriviaManager::SetTriviaDay(int triviaDay) {
    // Moves the start back by whole days: for 3 the cycle began three days ago, and the count
    // gives 3.
    Record().DailyTriviaStartDate = UnixSecondsOf(Now()) - double(SecondsOfADay()) * triviaDay;
    // Without this, a payment near the new day's start would make its question count as answered.
    Record().EventPeriods.erase(ledgerUid);
    CalculateCurrentTriviaLocally();
    if (triviaDay >= 1 && triviaDay <= std::ssize(_orderedTrivias)) {
        Record().UsedDailyTriviaUids.erase(_orderedTrivias[size_t(triviaDay - 1)]->Uid);
    }
}

void DailyTriviaManager::SkipToNextTrivia() {
    Record().EventPeriods.erase(ledgerUid);
    // Sets the start so that day 4 becomes day 5. The question itself changes when RefreshOnNewDay
    // sees that the count differs from the last refresh.
    Record().DailyTriviaStartDate =
        UnixSecondsOf(Now()) - double(SecondsOfADay()) * (GetTotalDaysSinceTriviaStart() + 1);
}

}  // namespace Zelk
