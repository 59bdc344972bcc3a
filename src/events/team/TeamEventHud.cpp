/*
 * Shows a team event as an icon on the HUD, with a countdown or a caption, and opens its windows
 * on a tap. TeamEventHudView decides whether the event gets a view at all, and ShouldBeShown then
 * decides whether that view is visible. Changes of the episode, the showing of the icon and the
 * end of the countdown all lead to UpdateView. The event is looked up by uid at each use, as it
 * may go while the icon exists.
 */
#include "config/tables/Hud.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/Connectivity.h"
#include "events/team/TeamEventFlows.h"
#include "events/team/modals/TeamEventModal.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/HudIcon.h"
#include "player/InventoryIds.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/widgets/choices/Toggle.h"

namespace Zelk {

// A team event beside the scene. Each event has a view of its own, "hud/UID_hud", which names it.
class TeamEventHud : public HudIcon {
public:
    DESCRIBED;
    void Init(IContext& context) override;
    bool HasPrizeToClaim() override {
        return HudIcon::HasPrizeToClaim() || (ShownEvent() && ShownEvent()->HasAnyRewardsToCollect());
    }

protected:
    bool ShouldBeShown() override;
    void OnShow() override;
    void ButtonAction() override;
    base::Async<> OnCountdownEnded() override;
    bool TakesGain() override { return ShownEvent() && ShownEvent()->Joined(); }

private:
    // Null before Init has set the manager, and whenever the event is not on offer.
    TeamEvent* ShownEvent() const { return _events ? _events->GetOfferedEvent(_teamCoopEventUid) : nullptr; }
    void UpdateView();

    // Must be filled in before Init, which picks the currency and the badge by it.
    std::string _teamCoopEventUid;
    float _flagHighlightTime = 2.2f;
    base::Ref<GameEventDebugPanel> _eventDebugPanel;
    base::Ref<Toggle> _opponentsDebugToggle;

    base::Ref<TeamEventManager> _events;
};
DESCRIBE(TeamEventHud, BASE(HudIcon), FIELD(_teamCoopEventUid), FIELD(_flagHighlightTime), FIELD(_eventDebugPanel),
         FIELD(_opponentsDebugToggle));

static std::string TeamEventHudView(IContext& context, const HudAssetReferenceConfig& row) {
    const TeamEvent* event = context.Resolve<TeamEventManager>()->GetOfferedEvent(row.Uid);
    // An empty name means no view. A row with the uid "spring" would give "spring_hud".
    return event && event->ShouldShowIcon() && IsOnFullHudScreen(context) ? row.Uid + "_hud" : "";
}
HUD_ELEMENT("TeamEventHudAssetReference", TeamEventHudView);

void TeamEventHud::Init(IContext& context) {
    HudIcon::Init(context);
    _events = context.Resolve<TeamEventManager>();
    CollectCurrency(InventoryItems::GetTeamEventCurrency(_teamCoopEventUid), {.highlightTime = _flagHighlightTime});
    SetBadge(context.Resolve<GameNotificationManager>()->EventLeaf(_teamCoopEventUid));
    // The uid is ignored, so a change in another event refreshes this icon too. Visibility comes
    // first because UpdateView does nothing for a hidden icon.
    _events->EpisodeChanged.Add(this, [this](const std::string&) {
        RefreshVisibility();
        UpdateView();
    });

    _eventDebugPanel->Init(context, _events);
    _eventDebugPanel->Refresh(_teamCoopEventUid);
    // Set before the handler is added, so that this first value is not reported back as a switch
    // by the player.
    _opponentsDebugToggle->SetIsOn(TeamEventModalController::OpponentsDebug);
    _opponentsDebugToggle->Switched.Add(this, [](bool isOn) { TeamEventModalController::OpponentsDebug = isOn; });
}

bool TeamEventHud::ShouldBeShown() {
    const TeamEvent* event = ShownEvent();
    // Stricter than TeamEventHudView: an event that is ready to be released hides its icon though
    // the view still exists.
    return event && event->ShouldShowIcon() && !event->IsReadyToRelease() && IsOnFullHudScreen(*_context);
}

void TeamEventHud::OnShow() {
    UpdateView();
    // Asks at each showing until the server has sent the final board.
    if (TeamEvent* event = ShownEvent(); event && event->Finished() && !event->Leaderboard().HasFinalBoard())
        event->FetchLeaderboardData(true);
}

void TeamEventHud::UpdateView() {
    const TeamEvent* event = ShownEvent();
    if (!event || !IsShown()) return;
    // Finished is tested before Completed, so an event that is both shows the finished text.
    if (event->Finished()) return SetCaption(event->GetFinishedTimerText());
    if (event->Completed()) return SetCaption(event->GetCompletedTimerText());
    // The event is looked up at each call, and one that has gone counts as no time left.
    SetCountdown([this] { return ShownEvent() ? ShownEvent()->GetTimeLeft() : 0; });
}

base::Async<> TeamEventHud::OnCountdownEnded() {
    // Comes before the states are processed, since that may end this episode and leave nothing to
    // fetch for.
    if (TeamEvent* event = ShownEvent(); event && event->Joined()) event->FetchLeaderboardData(false);
    _events->ProcessEventStates();  // the next event may begin at the same moment
    RefreshVisibility();
    UpdateView();
    co_return;
}

void TeamEventHud::ButtonAction() {
    const TeamEvent* event = ShownEvent();
    LogInteraction("tap_on_hud", "event", _teamCoopEventUid, event ? event->Notifier().GetStatus() : 0);
    // The icon can be out of date at the moment of the tap; it then tries to hide instead of
    // opening anything.
    if (!event || !event->ShouldShowIcon()) return TryToHide();
    // False can also mean that the event went while it was processed, so the text below appears
    // only when the game really is offline. A player who has not joined gets the intro even then.
    if (_context->Resolve<TeamEventFlows>()->TryToShowEvent(_teamCoopEventUid, !event->Joined())) return;
    if (!Connectivity::Reachable)
        _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&_button->Owner(), "OFFLINE_CONNECTION_PROBLEM");
}

}  // namespace Zelk
