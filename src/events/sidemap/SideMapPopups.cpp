// Where the side maps take part in the queue of pop-ups, and in the ways back to them. A new pop-up city announces
// itself as every event does.
#include "core/device/Connectivity.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/sidemap/MayorGameEvent.h"
#include "events/sidemap/PopupCityGameEvent.h"
#include "events/sidemap/SideMapGameEventFlow.h"
#include "events/sidemap/windows/EventPictureModals.h"
#include "hud/flow/FlowAction.h"
#include "hud/links/LinkedScreen.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/Player.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Shared frame of the handlers below. A subclass supplies the condition in Target and the window
// in Open; ShouldShow and Show both ask Target, so the two cannot follow different rules.
class SideMapPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override { return Target(); }
    base::Async<bool> Show() override {
        // Asked again, because the event may have changed since ShouldShow. False tells the queue
        // that nothing was opened.
        SideMapGameEvent* event = Target();
        if (!event) co_return false;
        GameEventFlows::LogAutoPopup(event->Uid());
        event->UpdateRemoteDataIfNeeded();
        // Open starts the window without waiting for it, so true means that it was started and not
        // that the player has closed it.
        Open(event->Uid());
        co_return true;
    }

protected:
    virtual SideMapGameEvent* Target() const = 0;  // null while none wants to show
    virtual void Open(const std::string& eventUid) = 0;

    bool WasVisited(ScreenType screen) const {
        return _context->Resolve<IScreensManager>()->GetVisitsCountPerSession(screen) > 0;
    }
    double LastInteraction(const std::string& key) const {
        return _context->Resolve<IPlayerManager>()->Player()->GetLastInteractionTimestamp(key);
    }

    base::Ref<IContext> _context;
};

// Reminds a player of a running mayor event he has stayed away from for two days.
// SideMapController::OnShow stamps the time under the event's uid, so each opening of the map
// starts the count afresh.
class MayorEventModalPriorityHandler : public SideMapPriorityHandler {
    static constexpr double MIN_COOLDOWN_SECONDS = 48 * 3600;

    SideMapGameEvent* Target() const override {
        auto* event = dynamic_cast<MayorGameEvent*>(ForemostSideMap(*_context, GameEventGameplayType::Mayor));
        // A visit to the mayor's screen in this session is enough to keep the window away, however
        // old the stamp is.
        if (!event || !event->IsActive() || !event->ShouldShowInfo() || WasVisited(ScreenType::MayorScreen)) return {};
        // Both times are in seconds. With the limit at 48 * 3600 = 172800, a last visit 50 hours
        // ago gives 180000 and shows the window, while 47 hours gives 169200 and does not.
        const double absence = TimedEvent::UnixSeconds(event->Now()) - LastInteraction(event->Uid());
        return absence >= MIN_COOLDOWN_SECONDS ? event : nullptr;
    }
    void Open(const std::string& eventUid) override {
        SideMapGameEventFlow::Of(*_context, eventUid)->ShowInfoModal(eventUid);
    }
};
POPUP_HANDLER(MayorEventModalPriorityHandler);

class PopupCityEventModalPriorityHandler : public SideMapPriorityHandler {
    SideMapGameEvent* Target() const override {
        if (WasVisited(ScreenType::PopupCityScreen)) return nullptr;
        // The order of the list is the priority: the new kind of city is asked first, and the
        // other one gets its turn if the first has no introduction to show.
        for (const auto type : {GameEventGameplayType::NewPopupCity, GameEventGameplayType::PopupCity}) {
            SideMapGameEvent* event = ForemostSideMap(*_context, type);
            if (event && event->ShouldShowIntroduction()) return event;
        }
        return nullptr;
    }
    void Open(const std::string& eventUid) override {
        SideMapGameEventFlow::Of(*_context, eventUid)->ShowIntroModal(eventUid);
    }
};
POPUP_HANDLER(PopupCityEventModalPriorityHandler);

// Once in each of the city's visits. The prize waits for the period's end.
class PopupCityEventCompletedPriorityHandler : public SideMapPriorityHandler {
    // Works on the current side map and not on the foremost one. The cast gives null for other
    // kinds of event, and an event without a city is passed over as well.
    SideMapGameEvent* Target() const override {
        auto* event = dynamic_cast<PopupCityGameEvent*>(CurrentSideMap(*_context));
        const auto city = event ? event->City() : nullptr;
        if (!city || !city->BronzeCompleted()) return nullptr;
        const double lastShown = LastInteraction(CityCompleteKey(event->Uid()));
        // Compares the last showing with the start of the present visit. A city started at 1000
        // and shown at 1200 stays quiet; when it starts again at 5000, 1200 is less than 5000 and
        // the window may come once more.
        return lastShown < TimedEvent::UnixSeconds(event->GetLastStartTime()) ? event : nullptr;
    }
    void Open(const std::string& eventUid) override {
        const auto flows = _context->Resolve<GameEventFlows>();
        ShowEventComplete(*_context, eventUid,
                          flows->Options(ShowMode::Delayed, false, ModalsType::EventCompleteLocationModal));
    }
};
POPUP_HANDLER(PopupCityEventCompletedPriorityHandler);

// The single rule for both the way back to a side map and the links further down, so the two agree
// on when a screen is open.
static bool CanReturnToSideMap(IContext& context, ScreenType screen) {
    return context.Resolve<GameEventManager>()->IsActiveSideMap(screen);
}
REGISTER(ActiveSideMap, "side maps", {CanReturnToSideMap});

// Who has entered the lounge stays its guest until it has paid, whatever new levels and scenes arrive meanwhile.
static bool IsGuestOfLounge(IContext& context) {
    const SideMapGameEvent* lounge = ForemostSideMap(context, GameEventGameplayType::EndOfContent);
    return lounge && lounge->IntroductionAlreadyShown();
}
REGISTER(NewScenesVeto, "lounge", {IsGuestOfLounge});

// True means that the player was led to the lounge and the level start should not go on; false
// leaves the start as it was.
static bool LeadToLounge(IContext& context, const std::string&) {
    const SideMapGameEvent* lounge = ForemostSideMap(context, GameEventGameplayType::EndOfContent);
    const bool isAtHome = context.Resolve<IScreensManager>()->TargetScreen() == ScreenType::EpisodeScreen;
    // The detour applies to a start from the episode screen, with the network reachable and the
    // lounge active.
    if (!lounge || !lounge->IsActive() || !isAtHome || !Connectivity::Reachable) return false;
    const bool isRoadOver = context.Resolve<ILocationManager>()->MainProgression()->IsCompleted();
    // A newcomer must have completed the main progression. Someone who has seen the introduction
    // is led back even if new levels have reopened that road.
    if (!lounge->IntroductionAlreadyShown() && !isRoadOver) return false;
    // EnterMap shows a newcomer the introduction and takes a returning guest straight to the map.
    SideMapGameEventFlow::Of(context, lounge->Uid())->EnterMap(lounge->Uid());
    return true;
}
REGISTER(LevelStartDetour, "lounge", {LeadToLounge});

// The template turns the screen into part of the function's type, so each instance takes the
// context alone, as the registrations below need.
template <ScreenType screen>
static bool IsOpenForLinks(IContext& context) {
    return CanReturnToSideMap(context, screen);
}
LINKED_SCREEN(SideMapScreen, IsOpenForLinks<ScreenType::SideMapScreen>);
LINKED_SCREEN(MayorScreen, IsOpenForLinks<ScreenType::MayorScreen>);
LINKED_SCREEN(PopupCityScreen, IsOpenForLinks<ScreenType::PopupCityScreen>);

}  // namespace Zelk
