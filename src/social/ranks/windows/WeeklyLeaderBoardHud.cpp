/*
 * Shows a HUD icon with the player's weekly trophies, a countdown and a ribbon whose colour tells
 * whether the week has ended. Init has to run first, since it fetches the manager that the other
 * methods read. From then on ShowScore redraws the number when the icon is shown, when the manager
 * reports a change, when the countdown ends and at both steps of a gain. WeeklyView decides from
 * nearly the same conditions whether the HUD gets an asset id for the icon.
 */
#include "config/tables/Hud.h"
#include "core/device/Connectivity.h"
#include "core/text/TextUtility.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/HudIcon.h"
#include "hud/frame/GenericHudManager.h"
#include "player/InventoryIds.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The weekly tournament beside the scene: this week's trophies, and the time that is left.
class WeeklyLeaderBoardHud : public HudIcon {
public:
    DESCRIBED;

    void Init(IContext& context) override {
        HudIcon::Init(context);
        _weekly = context.Resolve<WeeklyLeaderboardManager>();
        _weekly->Changed.Add(this, &WeeklyLeaderBoardHud::OnWeekChanged);
        SetBadge(
            context.Resolve<GameNotificationManager>()->GetNotifierByType(NotifierType::WeeklyLeaderboardsNotifier));
        CollectCurrency(InventoryItems::WeeklyTournament, {.highlightTime = _highlightTime, .holdsFlow = false});
    }

protected:
    bool ShouldBeShown() override {
        // The screens are a set of flags, and one match is enough. TakesGain adds the conditions
        // that do not depend on the screen.
        return IsOn(ScreenType::EpisodeScreen | ScreenType::SideMapScreen | ScreenType::MayorScreen) && TakesGain();
    }

    void OnShow() override {
        // The callback holds its own reference to the manager and answers 0 once that is empty.
        SetCountdown([weekly = _weekly] { return weekly ? weekly->GetTimeLeft() : 0; });
        ShowScore(_weekly->WeeklyTrophiesScore());
    }

    base::Async<> OnCountdownEnded() override {
        ShowScore(_weekly->WeeklyTrophiesScore());
        return _weekly->FetchFinalBoard();
    }

    void ButtonAction() override {
        _context->Resolve<LeaderboardManager>()->ShowLeaderboard(LeaderboardFilter::PlayersWeekly);
    }

    bool TakesGain() override {
        return Connectivity::Reachable && _weekly->IsWeeklyTournamentUnlocked() && _weekly->HaveJoinedSomePeriod();
    }
    // The manager's score already contains the gain, so it is taken off until the gain arrives.
    // With a score of 120 and a gain of 20 the icon shows 100 here, and 120 in OnGain.
    void OnGainAnnounced(int64_t amount) override { ShowScore(_weekly->WeeklyTrophiesScore() - amount); }
    void OnGain(int64_t) override { ShowScore(_weekly->WeeklyTrophiesScore()); }

private:
    bool IsOn(ScreenType screens) const {
        return HasAny(screens, _context->Resolve<IScreensManager>()->TargetScreen());
    }

    void OnWeekChanged() {
        // An icon in view takes the new time and score through OnShow. The visibility follows,
        // since the change may also have altered whether the player takes part.
        if (IsShown()) OnShow();
        RefreshVisibility();
    }

    void ShowScore(int64_t trophies) {
        const bool hasEnded = _weekly->Status() == WeeklyLeaderboardStatus::Ended;
        // An announced gain larger than the score would give a number below zero, which is shown
        // as 0.
        SetNumber(hasEnded ? "" : ToCurrency(std::max<int64_t>(trophies, 0)));
        _ribbon->color = hasEnded ? _endedColor : _activeColor;
    }

    base::Ref<engine::Image> _ribbon;
    engine::Color _activeColor, _endedColor;
    float _highlightTime = 1;
    base::Ref<WeeklyLeaderboardManager> _weekly;
};
DESCRIBE(WeeklyLeaderBoardHud, BASE(HudIcon), FIELD(_ribbon), FIELD(_activeColor), FIELD(_endedColor),
         FIELD(_highlightTime));

// Also for a week that is over, until its prize is taken.
static std::string WeeklyView(IContext& context, const HudAssetReferenceConfig& row) {
    const auto weekly = context.Resolve<WeeklyLeaderboardManager>();
    const bool isRunning = weekly->IsWeeklyTournamentUnlocked() && weekly->HaveJoinedSomePeriod();
    return IsOnFullHudScreen(context) && Connectivity::Reachable && isRunning ? row.Uid : "";
}
HUD_ELEMENT("WeeklyEventAssetReference", WeeklyView);

}  // namespace Zelk
