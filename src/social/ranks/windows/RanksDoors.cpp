// The ways into the leaderboards: the tab, the menu, links, and the end of a week.
#include "core/context/GameHooks.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "hud/bottom/HudTab.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/WindowDoor.h"
#include "hud/menu/HudMenuEntry.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/popups/PopupLog.h"
#include "logic/actions/SimpleAction.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"

namespace Zelk {
namespace {

// Opens the board that GetCategoryBasedOnNotifications picks, the same one that BoardWithNews
// names for the tab.
base::Async<> OpenBoardWithNews(IContext& context) {
    const auto leaderboards = context.Resolve<LeaderboardManager>();
    return leaderboards->ShowLeaderboard(leaderboards->GetCategoryBasedOnNotifications().first);
}

std::pair<std::string, int> BoardWithNews(IContext& context) {
    const auto [category, news] = context.Resolve<LeaderboardManager>()->GetCategoryBasedOnNotifications();
    return {base::ToText(category), news};
}

// Gives the id of a reason only while trophies are still locked.
std::string RanksLockReason(IContext& context) {
    return context.Resolve<LeaderboardManager>()->IsTrophiesUnlocked() ? "" : "RANKS_MENU_LOCK_REASON";
}

base::Async<> OpenWeeklyLeaderboardModal(IContext& context, ActionParams params) {
    // The opening is not awaited, so the action is over at once, even if the window is still to
    // come.
    context.Resolve<LeaderboardManager>()->ShowLeaderboard(
        LeaderboardFilter::PlayersWeekly, params.IsImmediate() ? ShowMode::Immediate : ShowMode::Delayed);
    co_return;
}

bool IsWeekRunning(IContext& context, const ActionParams&) {
    const auto weekly = context.Resolve<WeeklyLeaderboardManager>();
    // Keeps the action from being executed before the tournament is unlocked or outside an active
    // week.
    return weekly->IsWeeklyTournamentUnlocked() && weekly->ActiveTimeNow();
}

// The first week may be joined while the HUD stands already.
void ShowWeeklyIconWhenJoined(IContext& context) {
    const auto hud = context.Resolve<GenericHudManager>();
    context.Resolve<WeeklyLeaderboardManager>()->Changed.Add(hud.Get(), [hud] {
        // A hidden HUD is left as it is.
        if (hud->IsHudVisible()) hud->RefreshHud();
    });
}

// Brings up the weekly board by itself once a week in which the player won trophies is over;
// closing that window is what ends the week. ShouldShow checks the week, Prize also wants scores
// on hand, and Show may still fetch them.
class WeeklyTournamentEndModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override {
        _leaderboards = context.Resolve<LeaderboardManager>();
        _weekly = context.Resolve<WeeklyLeaderboardManager>();
    }

    bool ShouldShow(ScreenType) override {
        // A week without trophies is passed over. Until one response has come, or while offline,
        // nothing is offered either, as there might be no scores to show.
        return Connectivity::Reachable && _weekly->IsWeeklyTournamentUnlocked() && _weekly->WeeklyTrophiesScore() > 0 &&
               _leaderboards->GotAtLeastOneResponse() && _weekly->Status() == WeeklyLeaderboardStatus::Ended;
    }

    std::string Prize() override {
        return ShouldShow({}) && _leaderboards->HasValidDataInAnyCategory() ? "weekly_leaderboard" : "";
    }

    base::Async<bool> Show() override {
        // Waits for the weekly data only if no category has valid scores yet.
        if (!_leaderboards->HasValidDataInAnyCategory()) co_await _leaderboards->ReloadWeeklyData(true);
        // The manager may be gone after the wait, so the reference is checked before it is used
        // again.
        if (!_leaderboards) co_return false;
        if (!_leaderboards->HasValidDataInAnyCategory()) {
            BDebug::LogError(
                LogCat::Social,
                "Expected to show leaderboard progress animation, but ranks modal can't get any scores data");
            // Tells the caller that no window was opened.
            co_return false;
        }
        LogAutoPopup("game_event", "weekly_leaderboard");
        // Not awaited: the true below means that the window was asked for, not that it has been
        // closed.
        _leaderboards->ShowLeaderboard(LeaderboardFilter::PlayersWeekly);
        co_return true;
    }

private:
    base::Ref<LeaderboardManager> _leaderboards;
    base::Ref<WeeklyLeaderboardManager> _weekly;
};

}  // namespace

WINDOW_DOOR(LeaderboardModal, {.lockReason = RanksLockReason, .open = OpenBoardWithNews});
HUD_TAB(LeaderBoards, {.page = BoardWithNews});
MENU_ENTRY("Ranks", 40, {.icon = "icon_trophy", .titleId = "RANKS_TITLE", .window = ModalsType::LeaderboardModal});
// The name is what the action is called by, and IsWeekRunning is asked whether it can run.
NAMED_ACTION("weekly_leaderboard", OpenWeeklyLeaderboardModal, .CanBeExecuted = IsWeekRunning);
GAME_HOOK(PlayerReady, Features, ShowWeeklyIconWhenJoined);
POPUP_HANDLER(WeeklyTournamentEndModalPriorityHandler);

}  // namespace Zelk
