/*
 * Lets a named action open an event's window. The registered openers are asked in turn for the
 * named event, or for their foremost one; the first that gives a uid decides both whether the
 * action can run and what it opens.
 */
#include "events/core/flows/OpenGameEventModal.h"

#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "logic/actions/SimpleAction.h"

namespace Zelk {

// A named event is returned even when its icon is hidden; ShowsGameEventIcon then refuses it.
static std::string ChooseGameEvent(IContext& context, const std::string& namedUid) {
    const auto events = context.Resolve<GameEventManager>();
    const GameEventBase* event = namedUid.empty() ? events->GetHighestPriorityEvent(&GameEventBase::ShouldShowHudIcon)
                                                  : events->FindGameEventByUid(namedUid);
    return event ? event->Uid() : "";
}

static bool ShowsGameEventIcon(IContext& context, const std::string& eventUid) {
    const GameEventBase* event = context.Resolve<GameEventManager>()->GetOfferedEvent(eventUid);
    return event && event->ShouldShowHudIcon();
}

static void ShowGameEvent(IContext& context, const std::string& eventUid, ShowMode showMode) {
    // Checked here too, since the action calls open without asking showsIcon itself.
    if (ShowsGameEventIcon(context, eventUid)) context.Resolve<GameEventFlows>()->ShowEvent(eventUid, showMode);
}
REGISTER(EventOpener, "game events", {ChooseGameEvent, ShowsGameEventIcon, ShowGameEvent}, 0);

static std::pair<const EventOpener*, std::string> EventNamedBy(IContext& context, const ActionParams& params) {
    for (const auto& opener : base::Registry<EventOpener>::All()) {
        // A uid that belongs to another family comes back empty, and the next opener is asked: a
        // race's uid, for example, passes the game events and reaches the races.
        std::string uid = opener.entry.choose(context, params.Or("uid"));
        if (!uid.empty()) return {&opener.entry, std::move(uid)};
    }
    return {};
}

static base::Async<> OpenGameEventModal(IContext& context, ActionParams params) {
    const auto [opener, uid] = EventNamedBy(context, params);
    if (opener) opener->open(context, uid, params.IsImmediate() ? ShowMode::Immediate : ShowMode::Delayed);
    co_return;
}

static bool CanOpenGameEventModal(IContext& context, const ActionParams& params) {
    const auto [opener, uid] = EventNamedBy(context, params);
    return opener && opener->showsIcon(context, uid);
}
NAMED_ACTION("OpenGameEventModal", OpenGameEventModal, .CanBeExecuted = CanOpenGameEventModal);

}  // namespace Zelk
