/*
 * Picks the one event that may announce itself next, and leads it, or an event the player has
 * tapped, through an optional dialog to the flow of its kind. The announcement questions and
 * TryAutoShowGameEvent each make the choice anew, so the answer can change between calls. Flows
 * are made on first use, one for each gameplay type, and kept in _flows. An event may vanish
 * during a wait, so the uid is what crosses a co_await, and FlowOf looks the event up again.
 */
#include "events/core/flows/GameEventFlows.h"

#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "events/core/GameEventManager.h"
#include "hud/dialogs/Dialog.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/PopupLog.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// InitializeByContext resolves GameEventManager, so that service has to come first.
SERVICE(GameEventFlows).After("GameEventManager");

GameEventFlows& GameEventFlow::Flows() const { return *_context->Resolve<GameEventFlows>(); }

GameEventBase* GameEventFlow::FindEvent(const std::string& eventUid) const {
    const auto events = _context ? _context->Find<GameEventManager>() : nullptr;
    return events ? events->FindGameEventByUid(eventUid) : nullptr;
}

// A start can be announced offline; the other two announcements need a connection.
static bool WantsToShow(const GameEventBase& event) {
    if (event.ShouldStartAnnouncementBeAutoShown()) return true;
    return Connectivity::Reachable &&
           (event.ShouldQualificationAnnouncementBeAutoShown() || event.ShouldEndAnnouncementBeAutoShown());
}

void GameEventFlows::InitializeByContext(IContext& context) {
    _context = &context;
    _events = context.Resolve<GameEventManager>();
}

GameEventFlow* GameEventFlows::FlowOf(const std::string& eventUid) {
    const auto* event = _events ? _events->FindGameEventByUid(eventUid) : nullptr;
    if (!event) return nullptr;
    // The slot appears even when no maker is registered; it then stays null, and the registry is
    // asked again next time.
    auto& flow = _flows[event->GameplayType()];
    if (flow) return flow.get();
    const auto* maker = base::Registry<GameEventFlowMaker>::Find(base::ToText(event->GameplayType()));
    if (!maker) return nullptr;
    flow = maker->make();
    flow->Init(*_context);
    return flow.get();
}

// An end, or the gift for having qualified; not the piece of a picture that has come to light while the event runs.
bool GameEventFlows::TellsOfPrize(const GameEventBase& event) {
    if (!event.IsActive()) return event.ShouldEndAnnouncementBeAutoShown();
    return event.IsQualified() && event.ShouldQualificationAnnouncementBeAutoShown();
}

// What the player has won comes first. Then, the further an event has come, the sooner it is its turn; a pop-up city
// wins a tie, and does not begin while another has ended.
GameEventBase* GameEventFlows::GetGameEventToAutoShow() const {
    // While others are not welcome, only the current side map event may speak. If there is none,
    // host is null and the choice is open to all events.
    const GameEventBase* host = _events->AreOthersWelcome() ? nullptr : _events->GetCurrentSideMapEvent();
    const auto events = _events->GetEvents();
    const auto isRunningCity = [](const auto& event) {
        return IsPopupCity(event->GameplayType()) && event->Status() != GameEventStatus::Ended;
    };
    const bool hasCityEnded = std::ranges::any_of(
        events, [&](const auto& event) { return IsPopupCity(event->GameplayType()) && !isRunningCity(event); });
    // Tuples compare from left to right: a running event with a gift to hand over beats an ended
    // one without a prize, and status counts only when the first fields are equal.
    const auto urgency = [&](const auto& event) {
        return std::tuple(TellsOfPrize(*event), event->Status(), isRunningCity(event));
    };
    std::shared_ptr<GameEventBase> best;
    for (const auto& event : events) {
        // One without its pictures would keep all others from their turn.
        if ((host && event.get() != host) || !WantsToShow(*event) || !_events->AllResourcesAvailable(*event)) continue;
        if (hasCityEnded && isRunningCity(event)) continue;
        // Strictly greater, so of two equally urgent events the earlier in the list stays.
        if (!best || urgency(event) > urgency(best)) best = event;
    }
    return best.get();
}

// Asks only the chosen event. If that one wants to announce its start, another event's waiting end
// gets no yes until the choice falls on it.
bool GameEventFlows::Announces(bool (GameEventBase::*wish)() const) const {
    const GameEventBase* event = GetGameEventToAutoShow();
    return event && (event->*wish)();
}

bool GameEventFlows::ShouldShowStartAnnouncement() const {
    return Announces(&GameEventBase::ShouldStartAnnouncementBeAutoShown);
}

bool GameEventFlows::ShouldShowQualificationAnnouncement() const {
    // The connection is checked again because offline the choice may rest on the start
    // announcement alone, while the same event also wishes for this one.
    return Connectivity::Reachable && Announces(&GameEventBase::ShouldQualificationAnnouncementBeAutoShown);
}

bool GameEventFlows::ShouldShowEndAnnouncement() const {
    return Connectivity::Reachable && Announces(&GameEventBase::ShouldEndAnnouncementBeAutoShown);
}

bool GameEventFlows::TryAutoShowGameEvent() {
    const GameEventBase* chosen = GetGameEventToAutoShow();
    for (const auto& event : _events->GetEvents()) {
        if (event.get() != chosen) event->UpdateRemoteDataIfNeeded();
    }
    // Not awaited: true means that an event was chosen, not that its window has opened or closed.
    if (chosen) AutoShowGameEvent(chosen->Uid());
    return chosen;
}

base::Async<> GameEventFlows::AutoShowGameEvent(std::string eventUid) {
    const GameEventBase& event = *_events->FindGameEventByUid(eventUid);
    const std::string dialogUid = event.CurrentNarrativeIds().Preceding;
    if (!dialogUid.empty()) {
        const ModalEnd end = co_await ShowDialog(event, dialogUid, ShowMode::Delayed);
        // Any other end of the dialog stops here, and the event's own windows do not follow.
        if (end != ModalEnd::Closed) co_return;
    }
    auto* flow = FlowOf(eventUid);
    if (!flow) co_return;
    auto shown =
        dialogUid.empty() ? flow->AutoShow(eventUid) : flow->ShowAfterDialog(eventUid, ShowMode::Delayed, true);
    co_await shown;
}

base::Async<> GameEventFlows::ShowEvent(std::string eventUid, ShowMode showMode) {
    const GameEventBase* event = _events->FindGameEventByUid(eventUid);
    if (!event || !HasAny(ScreenType::Map, _context->Resolve<IScreensManager>()->TargetScreen())) co_return;
    // Unlike the automatic way, a tap brings the dialog only while the event still waits to be
    // notified.
    const std::string dialogUid = event->WaitingToBeNotified() ? event->CurrentNarrativeIds().Preceding : "";
    if (!dialogUid.empty()) {
        const ModalEnd end = co_await ShowDialog(*event, dialogUid, showMode);
        if (end != ModalEnd::Closed) co_return;
    }
    auto* flow = FlowOf(eventUid);
    if (!flow) co_return;
    auto shown = dialogUid.empty() ? flow->Show(eventUid, showMode) : flow->ShowAfterDialog(eventUid, showMode, false);
    co_await shown;
}

ModalOptions GameEventFlows::Options(ShowMode showMode, bool prioritise, ModalsType type) const {
    if (prioritise) _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::GameEvent);
    return {.mode = showMode, .tag = ModalsTags::GameEvent, .type = type};
}

base::Async<ModalEnd> GameEventFlows::ShowDialog(const GameEventBase& event, const std::string& dialogUid,
                                                 ShowMode showMode, bool prioritise) const {
    DialogModalSetupParams params(dialogUid);
    params.DialogType = DialogType::GameEvent;
    params.EventUid = event.Uid();
    params.League = event.GetDialogueLeague();
    if (prioritise) _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::GameEvent);
    // This is no coroutine: the event is read in full before the task is returned, so it need not
    // outlive the wait.
    return DialogUtility::Show(*_context, std::move(params), showMode, ModalsTags::GameEvent);
}

// The qualified name is needed: unqualified, it would find this member, which takes one argument.
void GameEventFlows::LogAutoPopup(const std::string& eventUid) { Zelk::LogAutoPopup("game_event", eventUid); }

void GameEventFlows::GoToNextGameEventLevel() const {
    _context->Resolve<MessageDispatcher>()->TriggerEvent(EventFlowRequestedEvent{});
}

}  // namespace Zelk
