/*
 * Leads the player through a team event's windows and decides what follows each of them. A tap
 * enters by TryToShowEvent and a popup by TryAutoShowEvent, and both end in ShowIntroModal or
 * ShowMainModal, which open their window through OpenWithTeamDetours. The window writes the
 * player's choice into a shared visit, and the waiting coroutine reads it once the window has
 * closed. An event can go while a window is open, so it is looked up by uid again after the wait
 * instead of being kept as a pointer.
 */
#include "events/team/TeamEventFlows.h"

#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "events/team/TeamCoopEventVisualConfig.h"
#include "events/team/modals/TeamEventModal.h"
#include "hud/badges/Notifiers.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/popups/PopupLog.h"
#include "hud/social/ISocialManager.h"
#include "player/IAccountManager.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

// InitializeByContext resolves TeamEventManager, hence the order.
SERVICE(TeamEventFlows, IRunningTeamEvent).After("TeamEventManager");

void TeamEventFlows::InitializeByContext(IContext& context) {
    _context = &context;
    _events = context.Resolve<TeamEventManager>();
}

// Null for an event that is not on offer, and also when there is no manager. A result from before
// a wait must not be used after it.
TeamEvent* TeamEventFlows::Find(const std::string& eventUid) const {
    return _events ? _events->GetOfferedEvent(eventUid) : nullptr;
}

bool TeamEventFlows::TryToShowEvent(const std::string& eventUid, bool shouldProcess) {
    // Processing can change whether the event is on offer and whether the player has joined, so
    // the event is looked up afresh below and the window is chosen by its new state.
    if (TeamEvent* event = Find(eventUid); event && shouldProcess) event->ProcessState();
    const TeamEvent* event = Find(eventUid);
    if (!event || (event->Joined() && !Connectivity::Reachable)) return false;
    // Neither window is awaited: true means that one was started, not that the player is through
    // with it.
    event->Joined() ? ShowMainModal(eventUid, ShowMode::Delayed) : ShowIntroModal(eventUid, false);
    return true;
}

// --- Unasked ---

std::optional<TeamEventFlows::AutoShow> TeamEventFlows::NextAutoShow() const {
    auto events = _events->GetEvents([this](const TeamEvent& event) { return Find(event.Uid()) != nullptr; });
    // Events with a prize to tell go first, and the others keep their order: A, B with a prize, C,
    // D with a prize become B, D, A, C.
    std::ranges::stable_partition(events, [](const auto& event) { return event->HasPrizeToTell(); });
    const auto isNew = [this](const TeamEvent& event) {
        return event.HasJustBeenUnlocked() && !_introsShownThisSession.contains(event.Uid());
    };
    // Main modals go before intros, so a running event that is due beats a new one. A new event is
    // passed over here to get its intro first. Offline this loop finds nothing, but an intro can
    // still come.
    for (const auto& event : events) {
        if (event->ShouldBeAutoShown() && Connectivity::Reachable && !isNew(*event))
            return AutoShow{event->Uid(), false};
    }
    for (const auto& event : events) {
        if (event->IsInvitationDue() || isNew(*event)) return AutoShow{event->Uid(), true};
    }
    return std::nullopt;
}

std::string TeamEventFlows::PrizeToShow() const {
    const auto next = NextAutoShow();
    // Find cannot return null here, as NextAutoShow keeps only events that Find knows and nothing
    // runs in between.
    return next && !next->isIntro && Find(next->eventUid)->HasPrizeToTell() ? next->eventUid : "";
}

bool TeamEventFlows::TryAutoShowEvent() {
    // Worked out again rather than taken from ShouldAutoShow, since things may have changed after
    // that was asked.
    const auto next = NextAutoShow();
    if (!next) return false;
    if (next->isIntro) {
        LogAutoPopup("game_event",
                     next->eventUid + (_context->Resolve<IAccountManager>()->IsInTeam() ? "_play" : "_join"));
        // Noted before the window opens, so that the event no longer counts as new for
        // NextAutoShow, even while HasJustBeenUnlocked still holds.
        _introsShownThisSession.insert(next->eventUid);
        Find(next->eventUid)->MarkInvitationShown();
        ShowIntroModal(next->eventUid, false);
    } else {
        LogAutoPopup("game_event", next->eventUid + "_continue");
        ShowMainModal(next->eventUid, ShowMode::Immediate);
    }
    return true;
}

// Two handlers share one choice: this one takes it when no prize is to be told, the one below when
// there is one. Their conditions exclude each other, so a change to one needs the same change in
// the other.
class TeamCoopEventModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _flows = context.Resolve<TeamEventFlows>(); }
    bool ShouldShow(ScreenType) override { return _flows->ShouldAutoShow() && _flows->PrizeToShow().empty(); }
    base::Async<bool> Show() override { co_return _flows->TryAutoShowEvent(); }

protected:
    base::Ref<TeamEventFlows> _flows;
};
POPUP_HANDLER(TeamCoopEventModalPriorityHandler);

// Show is inherited and opens whatever NextAutoShow then puts first, which is the event whose uid
// Prize gave if nothing has changed.
class TeamPrizeModalPriorityHandler : public TeamCoopEventModalPriorityHandler {
    bool ShouldShow(ScreenType) override { return !Prize().empty(); }
    std::string Prize() override { return _flows->PrizeToShow(); }
};
POPUP_HANDLER(TeamPrizeModalPriorityHandler);

// --- The windows ---

base::Async<ModalEnd> TeamEventFlows::Open(ModalsType type, std::shared_ptr<TeamEventVisit> visit, ShowMode mode,
                                           const char* tag) {
    // The visit is used again after a detour and then still says Team. Without this reset, a
    // window that closes without noting a choice would lead to the team's window again.
    visit->choice = TeamEventChoice::Close;
    return _context->Resolve<IModalsBuilder>()->Open<TeamEventModalController>(
        [visit](auto& modal) { modal.Setup(visit); },
        {.mode = mode, .tag = tag, .params = About(visit->eventUid), .type = type});
}

// Both windows lead to the team's, and come back when that closes: the main one only for a player who still takes part.
base::Async<ModalEnd> TeamEventFlows::OpenWithTeamDetours(ModalsType type, std::shared_ptr<TeamEventVisit> visit,
                                                          ShowMode mode) {
    TapOnAutoPopups::AwaitLogs({"game_event_clicks", "game_event_close"});
    // Found out before the first wait, while the event is known to exist; callers must pass a
    // visit to an event that Find returns.
    const bool isMain = type == Find(visit->eventUid)->Kind().mainModal;
    auto window = Open(type, visit, mode, ModalsTags::TeamEvent);
    while (true) {
        const ModalEnd end = co_await window;
        if (end != ModalEnd::Closed || visit->choice != TeamEventChoice::Team || !_events) co_return end;
        if (TeamEvent* event = Find(visit->eventUid); event && isMain) event->ProcessAfterViewing();
        // Taken before the team's window opens, so that it covers the whole detour.
        const ScreenStay stay(*_context);
        const auto teamWindow = _context->Resolve<ISocialManager>()->ShowSocialModal(isMain);
        co_await teamWindow;

        const TeamEvent* event = Find(visit->eventUid);
        // The caller gets Closed with the choice still at Team, which starts neither a level nor
        // the collecting of chests.
        if (!event || (isMain && !event->Joined()) || !stay.IsUndisturbed()) co_return end;
        window = Open(type, visit, ShowMode::Delayed, ModalsTags::Social);
    }
}

// The uid is taken by value because the coroutine outlives the call, and a reference could dangle
// after the first wait.
base::Async<> TeamEventFlows::ShowIntroModal(std::string eventUid, bool infoMode) {
    const auto visit = std::make_shared<TeamEventVisit>(TeamEventVisit{.eventUid = eventUid, .infoMode = infoMode});
    const auto window = OpenWithTeamDetours(Find(eventUid)->Kind().introModal, visit, ShowMode::Delayed);
    if (co_await window != ModalEnd::Closed || !_events) co_return;

    _events->ProcessEventStates();  // which lets a player with a team join
    TeamEvent* event = Find(eventUid);
    if (!event) co_return;
    if (!event->Joined()) co_return event->Notifier().ResetNotifier();
    const bool wantsToPlay = visit->choice == TeamEventChoice::Play;
    // In info mode the player came from the main modal: Play starts a level and any other choice
    // takes him back there. Otherwise Play leads on to the main modal, and any other choice ends
    // here.
    if (infoMode && wantsToPlay) co_return EnterLevelFlow();
    if (infoMode || wantsToPlay) ShowMainModal(eventUid, ShowMode::Delayed);
}

base::Async<> TeamEventFlows::ShowMainModal(std::string eventUid, ShowMode mode) {
    // Held in the coroutine's frame, so the visit lasts through detours and through the collecting
    // awaited below.
    const base::Hold visiting = _events->BeginVisit(eventUid);
    const auto visit = std::make_shared<TeamEventVisit>(TeamEventVisit{.eventUid = eventUid});
    const auto window = OpenWithTeamDetours(Find(eventUid)->Kind().mainModal, visit, mode);
    const ModalEnd end = co_await window;
    TeamEvent* event = Find(eventUid);
    if (!event || (end != ModalEnd::Closed && end != ModalEnd::SweptAway)) co_return;

    // Must start before the two calls below, which may end the episode: the collecting pays before
    // its first wait, while the event still has its rewards. A window that was swept away collects
    // nothing, but its event is still processed.
    const auto collecting = end == ModalEnd::Closed ? CollectAfter(*visit, *event) : std::nullopt;
    event->ProcessAfterViewing();
    event->TryLeaveAndRelease();
    if (collecting) {
        co_await *collecting;
    } else if (end == ModalEnd::Closed && visit->choice == TeamEventChoice::Info && Find(eventUid)) {
        ShowIntroModal(eventUid, true);
    } else if (end == ModalEnd::Closed && visit->choice == TeamEventChoice::Play) {
        EnterLevelFlow();
    }
}

void TeamEventFlows::EnterLevelFlow() {
    // On any other screen the wish to play is dropped without a message.
    if (IsOnFullHudScreen(*_context)) _context->Resolve<MessageDispatcher>()->TriggerEvent(EventFlowRequestedEvent{});
}

// --- For the team's chat ---

std::optional<TeamEventFacts> TeamEventFlows::HighestPriorityEvent() const {
    const TeamEvent* event = _events->GetHighestPriorityEvent();
    if (!event) return std::nullopt;
    const auto look = TeamCoopEventVisualConfig::Of(_events->Resources(), event->Uid());
    // No look for this event, or no such prefab in it, gives an empty messageView.
    const std::string* messageView = look ? look->Prefabs.Find("message_object") : nullptr;
    return TeamEventFacts{.uid = event->Uid(),
                          .isCoop = event->Type() == TeamEventType::TeamCoop,
                          .showsIcon = event->ShouldShowIcon(),
                          .joined = event->Joined(),
                          .finished = event->Finished(),
                          .completed = event->Completed(),
                          .messageView = messageView ? *messageView : ""};
}

void TeamEventFlows::ShowHighestPriorityEvent() {
    // Only a player who has not joined has the state processed first, which may let him join and
    // so see the main modal at once.
    if (const TeamEvent* event = _events->GetHighestPriorityEvent()) TryToShowEvent(event->Uid(), !event->Joined());
}

}  // namespace Zelk
