// Where the weekly tournament takes part in the rest of the game: levels, gifts, reminders and play scripts.
#include "config/IConfig.h"
#include "config/tables/Events.h"
#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "hud/frame/IHudEvents.h"
#include "hud/links/GiftDoors.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "player/InventoryIds.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "services/notifications/QuietHours.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {
namespace {

// A level of the road is counted through its trophy. A round of the mayor or the lounge has none, and is counted here.
class WeeklyTournamentInLevel : public IGameEventMatch3Manager {
public:
    // With countsWins false the manager still tracks attempts for the streak, but a win adds no
    // trophies here.
    WeeklyTournamentInLevel(IContext& context, bool countsWins)
        : _weekly(context.Resolve<WeeklyLeaderboardManager>()),
          _wallet(context.Resolve<IWalletManager>()),
          _countsWins(countsWins) {}

    int SortOrder() const override { return -200; }
    void Setup(BoardSetup&) override { _isStarted = false; }

    // The attempt is booked as failed at the first move and taken back on a win or an exit. If
    // neither call comes, it stays booked. A level left before any move costs nothing.
    void ProcessOnFirstMove() override {
        _isStarted = true;
        _weekly->Streak().IncrementFailedAttempt();
    }

    void AddLosses(std::vector<LevelLoss>& losses) const override {
        const bool isCounted = _isStarted && _weekly->IsWeeklyTournamentUnlocked();
        // A multiplier of 1 stands for nothing to lose: before the first move, with the tournament
        // locked, or without a streak worth showing. No loss is listed then.
        const int multiplier = isCounted ? _weekly->Streak().Multiplier(true) : 1;
        if (multiplier < 2) return;
        const std::string sprite = CurrencyIcon(InventoryItems::WeeklyTournament).Name();
        losses.push_back(LevelLoss::Streak(OutOfMovesContentTypes::WeeklyTournament, sprite, multiplier, ""));
    }

    // The win counts with its trophy. One that earns none, as that of a replay, leaves the streak as it was.
    void ProcessOnLevelWin() override {
        // The booked attempt must go first, so that CountWin does not find this very level among
        // the failed ones.
        TakeBackAttempt();
        const int trophies = _countsWins ? _weekly->CountWin() : 0;
        if (trophies < 1) return;
        // AddTrophies has already put the trophies into the week's score, so the wallet just shows
        // them. Offline or without an active week CountWin gives 0, and nothing is shown.
        _wallet->MakeOnlyVisualTransaction(
            Transaction().Earn(InventoryItems::WeeklyTournament, trophies).AddTag(TransactionTag::LevelReward));
    }

    // The flag is ignored: whichever way the level is left, the attempt is taken back.
    void ProcessOnExit(bool) override { TakeBackAttempt(); }

private:
    void TakeBackAttempt() {
        // Without a first move nothing was booked, so there is nothing to take back.
        if (_isStarted) _weekly->Streak().TakeBackAttempt();
    }

    base::Ref<WeeklyLeaderboardManager> _weekly;
    base::Ref<IWalletManager> _wallet;
    bool _countsWins, _isStarted = false;
};

// Behind the last level the lounge is all that is left to play.
bool IsRoundOfLounge(IContext& context, ScreenType screen) {
    // The events may be absent, and a side map may have no current event. Both count as not being
    // the lounge.
    const auto events = context.Find<IHudEvents>();
    const auto event = events && HasAny(ScreenType::SideMap, screen) ? events->GetCurrentSideMapEvent() : std::nullopt;
    return event && event->gameplayType == GameEventGameplayType::EndOfContent;
}

void JoinLevelWithWeek(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    // Mayor and lounge rounds count their wins here. Normal levels and helping hands join for the
    // streak alone, and other screens get no manager.
    const bool countsWins = screen == ScreenType::MayorLevelScreen || IsRoundOfLounge(context, screen);
    if (countsWins || HasAny(ScreenType::LevelScreen | ScreenType::HelpingHands, screen))
        managers.AddManager(std::make_shared<WeeklyTournamentInLevel>(context, countsWins));
}

bool TakesWeeklyTrophies(IContext& context) {
    const auto weekly = context.Resolve<WeeklyLeaderboardManager>();
    // Once the time is up gifts are refused, although AddTrophies itself would carry them over to
    // the following week.
    return weekly->IsWeeklyTournamentUnlocked() && weekly->ActiveTimeNow();
}

void GiveWeeklyTrophies(IContext& context, int amount) {
    context.Resolve<WeeklyLeaderboardManager>()->AddTrophies(amount);
}

void RemindOfWeeksEnd(IContext& context, LocalNotificationsScheduler& reminders) {
    const auto weekly = context.Resolve<WeeklyLeaderboardManager>();
    const int lead = context.Resolve<IConfig>()->GetDefault<GameEventMetaConfig>()->TimeBeforeEventEndNotification;
    // Both values are in seconds. With no week joined the time left is 0, so this returns as well,
    // as it does when the moment for the reminder has passed.
    if (!weekly->IsWeeklyTournamentUnlocked() || weekly->GetTimeLeft() <= lead) return;
    ReminderTexts texts;
    texts.title = reminders.TextOf("WEEKLY_LEADERBOARD_END_NOTIFICATION_TITLE");
    texts.subtitle = "";
    texts.message = reminders.TextOf("WEEKLY_LEADERBOARD_END_NOTIFICATION_MESSAGE");
    const int seconds = int(std::min<double>(weekly->GetTimeLeft(), INT_MAX));
    // With 90,000 seconds left and a lead of 3,600, the wished time is 86,400 seconds from now.
    // OutsideQuietHours may answer with another one, and below 1 nothing is scheduled.
    const int due = OutsideQuietHours(*context.Resolve<IConfig>(), seconds - lead, seconds);
    if (due < 1) return;
    reminders.ScheduleById("GAME_EVENT_END_NOTIFICATION_WEEKLYLEADERBOARD", "event", due, texts, ReminderRoad::Server);
}

// "cups 12" wins that many for the week.
void AddWeeklySteps(IContext& game) {
    engine::PlayScript::Add("cups", [context = base::Ref(&game)](engine::App&, const std::string& count) {
        // A text that is no number becomes 0 through atoi, and AddTrophies ignores amounts below
        // 1. The step runs long after this function has returned, so it holds a Ref to the
        // context.
        context->Resolve<WeeklyLeaderboardManager>()->AddTrophies(std::atoi(count.c_str()));
    });
}

}  // namespace

LEVEL_HOOK("weekly tournament", JoinLevelWithWeek);
// For a gift of this item the first function tells whether it can be taken now, and the second one
// books it.
REGISTER(GiftScore, InventoryItems::WeeklyTournament, {TakesWeeklyTrophies, GiveWeeklyTrophies});
REMINDER(RemindOfWeeksEnd, 60);
GAME_HOOK(PlayerReady, Features, AddWeeklySteps);

}  // namespace Zelk
