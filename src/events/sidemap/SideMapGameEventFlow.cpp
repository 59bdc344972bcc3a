/*
 * Chooses which window or screen a side map event leads to, judged by the event's state at that
 * moment. AutoShow picks between the introduction, the rules, the leaderboard and the completion
 * window, and the ways onto the map end in OpenMap, which makes the event the current side map
 * before it opens the screen. The coroutines carry the event's uid by value and look the event up
 * again after a wait, because it may have ended or gone in the meantime. The kinds share this
 * logic and differ in the leaderboard window they name.
 */
#include "events/sidemap/SideMapGameEventFlow.h"

#include "core/context/GameHooks.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/sidemap/PopupCityGameEvent.h"
#include "events/sidemap/windows/EventPictureModals.h"
#include "meta/city/PopupCity.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

class MayorGameEventFlow : public SideMapGameEventFlow {
    ModalsType LeaderboardModalType() const override { return ModalsType::MayorLeaderboardModal; }
};

class EndOfContentGameEventFlow : public SideMapGameEventFlow {
    ModalsType LeaderboardModalType() const override { return ModalsType::EndOfContentLeaderboardModal; }
};

GAME_EVENT_FLOW(SideMap, SideMapGameEventFlow);
GAME_EVENT_FLOW(PopupCity, SideMapGameEventFlow);
GAME_EVENT_FLOW(NewPopupCity, SideMapGameEventFlow);
GAME_EVENT_FLOW(Mayor, MayorGameEventFlow);
GAME_EVENT_FLOW(EndOfContent, EndOfContentGameEventFlow);

// Whoever has seen all scenes starts in the lounge, and not on the map of another event that shares its screen.
static void BeginInLounge(IContext& context) {
    // When the player starts on some other screen, the choice of side map is left as it is.
    if (context.Resolve<IScreensManager>()->TargetScreen() != ScreenType::SideMapScreen) return;
    const auto events = context.Resolve<GameEventManager>();
    for (const auto& event : events->GetEvents(&GameEventBase::IsActive)) {
        if (event->GameplayType() == GameEventGameplayType::EndOfContent) events->ChooseSideMap(*event);
    }
}
GAME_HOOK(PlayerReady, Features, BeginInLounge);

SideMapGameEventFlow* SideMapGameEventFlow::Of(const IContext& context, const std::string& eventUid) {
    return dynamic_cast<SideMapGameEventFlow*>(CompetitionGameEventFlow::Of(context, eventUid));
}

base::Async<> SideMapGameEventFlow::AutoShow(std::string eventUid) {
    auto* event = Find<SideMapGameEvent>(eventUid);
    if (!event || !event->IsLaunched()) co_return;
    // An event that is still running and whose introduction was shown before is not logged, even
    // though a window may follow below.
    if (event->IsEnded() || !event->IntroductionAlreadyShown()) GameEventFlows::LogAutoPopup(eventUid);
    if (event->IsEnded()) co_return co_await ShowCompletionModal(eventUid);
    // A player who can qualify and has no rules waiting goes straight to the leaderboard. The
    // introduction is marked done first, so it does not come up afterwards.
    if (event->IsReadyToQualify() && !event->ShouldAutoShowInfo()) {
        event->MarkIntroDone();
        co_return co_await ShowLeaderboardModal(eventUid, ShowMode::Delayed);
    }
    // A single one of the two coroutines is started here; the other call is not evaluated.
    auto shown = IsPopupCity(event->GameplayType()) ? ShowIntroModal(eventUid) : ShowInfoModal(eventUid);
    co_await shown;
}

base::Async<> SideMapGameEventFlow::ShowIntroModal(std::string eventUid) {
    const auto window = ShowEventIntro(Context(), eventUid, Flows().Options(ShowMode::Delayed));
    const bool plays = co_await window;
    // The window may have stayed open for a long time, so the event is looked up after it closes
    // and must still be active before the player is sent to its map.
    auto* event = Find<SideMapGameEvent>(eventUid);
    if (!plays || !event || !event->IsActive()) co_return;
    // The map opens at once if the rules are not due; otherwise they are shown and the flow ends
    // there.
    if (!event->ShouldAutoShowInfo()) co_return GoToHomeScreen(*event, "EventIntroPlay");
    co_await ShowInfoModal(eventUid);
}

base::Async<> SideMapGameEventFlow::ShowInfoModal(std::string eventUid) {
    const auto window = ShowCompetitionInfo(Context(), eventUid, Flows().Options(ShowMode::Delayed));
    co_await window;
}

base::Async<> SideMapGameEventFlow::ShowLeaderboardModal(std::string eventUid, ShowMode showMode) {
    const auto* event = Find<SideMapGameEvent>(eventUid);
    if (!event) co_return;
    // The base class shows the leaderboard only for a player who is ready to qualify. An event
    // that is neither ready nor active opens nothing, which is how an ended event without a result
    // passes silently.
    if (event->IsReadyToQualify()) {
        co_await CompetitionGameEventFlow::ShowLeaderboardModal(eventUid, showMode);
    } else if (event->IsActive()) {
        co_await ShowInfoModal(eventUid);
    }
}

base::Async<> SideMapGameEventFlow::ShowCompletionModal(std::string eventUid) {
    auto* event = Find<SideMapGameEvent>(eventUid);
    if (!event) co_return;
    // Only this kind has a completion window of its own. The others, the new pop-up city among
    // them, finish with the leaderboard.
    if (event->GameplayType() != GameEventGameplayType::PopupCity)
        co_return co_await ShowLeaderboardModal(eventUid, ShowMode::Delayed);

    event->TryFetchDataSilently(true);
    const auto window = ShowEventComplete(Context(), eventUid,
                                          Flows().Options(ShowMode::Delayed, false, ModalsType::EventCompleteModal));
    // Any other way out of the window leaves the rewards unclaimed here, so the flow can come
    // round again.
    if (co_await window != ModalEnd::Closed) co_return;
    // The same pointer is filled anew after each wait; the old value may point to an event that no
    // longer exists.
    if (event = Find<SideMapGameEvent>(eventUid); !event || !event->IsEnded()) co_return;
    const auto claim = Flows().ClaimRewardsFor(eventUid);
    co_await claim;
    // Comes after the claim has finished, and the event may be gone by then.
    if (event = Find<SideMapGameEvent>(eventUid); event) event->TryProcessSpecialEvent();
}

void SideMapGameEventFlow::EnterMap(const std::string& eventUid) {
    const auto* event = Find<SideMapGameEvent>(eventUid);
    if (!event) return;
    // The cast to void gives both branches the same type. The introduction is not awaited; if the
    // player chooses to play, it leads to the same map by itself.
    event->IntroductionAlreadyShown() ? GoToHomeScreen(*event, "SideMapHud") : void(ShowIntroModal(eventUid));
}

void SideMapGameEventFlow::GoToHomeScreen(const CompetitionGameEvent& event, std::string source) {
    // Passes the uid and not the reference, since OpenMap goes on a frame later, when the event
    // may be gone.
    OpenMap(event.Uid(), std::move(source));
}

// A frame later: the window that has asked for it closes all others, and the city may need one to load.
base::Async<> SideMapGameEventFlow::OpenMap(std::string eventUid, std::string source) {
    co_await base::NextFrame();
    auto* event = Find<SideMapGameEvent>(eventUid);
    if (!event || !event->IsActive()) co_return;
    // Both marks are set before the check below, so they also hold for a player who is already on
    // the map or caught in a transition.
    event->MarkIntroDone();
    event->MarkClean();
    // Some share a screen, so being there is not yet being on this map.
    const auto events = Context().Resolve<GameEventManager>();
    const auto screens = Context().Resolve<IScreensManager>();
    const bool isThere = screens->TargetScreen() == event->HomeScreen() && events->GetCurrentSideMapEvent() == event;
    if (isThere || screens->IsTransitionInProgress()) co_return;
    // The choice must precede the opening: SideMapController::OnShow draws whichever event is
    // current at that time.
    events->ChooseSideMap(*event);
    // A city is opened through PopupCity after its event has prepared it, while the other kinds
    // have a plain screen to show.
    if (auto* city = dynamic_cast<PopupCityGameEvent*>(event)) {
        city->OpenCity();
        Context().Resolve<PopupCity>()->Enter();
    } else {
        Context().Resolve<IScreensBuilder>()->Show({.type = event->HomeScreen(), .source = std::move(source)});
    }
}

}  // namespace Zelk
