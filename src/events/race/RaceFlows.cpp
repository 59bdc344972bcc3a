/*
 * Picks the window for a race and leads the player through joining, the gift, the standings, the
 * prize and the next invitation. Steps that wait keep the uid and look the race up again
 * afterwards, because a rebuild can replace the object and the context can go away. Popups, the
 * general event opener and the play script come in at the end, and the first two open windows
 * through TryToShowRace.
 */
#include "events/race/RaceFlows.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/PlayScript.h"
#include "events/core/flows/OpenGameEventModal.h"
#include "events/race/DiscoRushEvent.h"
#include "events/race/RaceEventManager.h"
#include "events/race/RaceEventVisualConfig.h"
#include "events/race/modals/RaceModals.h"
#include "hud/flow/FlowController.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/popups/PopupLog.h"
#include "hud/rewards/IRewardPresenter.h"
#include "ui/connection/AskServer.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreenStay.h"

#include <sstream>

namespace Zelk {

SERVICE(RaceFlows).After("RaceEventManager");

namespace {

struct RaceModalTypes {
    ModalsType standings, info;
};

RaceModalTypes ModalTypesOf(const RaceEvent& race) {
    switch (race.Type()) {
    case RaceEventType::Streak:
        return {ModalsType::FoodEventCompetition, ModalsType::FoodEventInfo};
    case RaceEventType::Collect:
        return {ModalsType::DiscoEventCompetition, ModalsType::DiscoEventInfo};
    default:
        return {ModalsType::RaceEventCompetition, ModalsType::RaceEventInfo};
    }
}

// A race's requests end with it.
base::Async<bool> FalseIfRebuilt(base::Async<bool> request) {
    // Turns the cancellation into an ordinary false, so that whoever leaves a race need not catch
    // it.
    try {
        co_return co_await request;
    } catch (const base::Cancelled&) {
        co_return false;
    }
}

}  // namespace

bool RaceFlows::TryToShowRace(const std::string& uid, const RaceOpening& opening) {
    RaceEvent* race = FindRace(*_context, uid);
    if (!race) return false;
    // Brings the state up to date first, so that the checks below do not judge by an old one.
    race->ProcessState();
    if (!race->IsLaunched() || race->LeaveRaceInProgress()) return false;
    // A race whose time is over still opens as long as its icon is shown.
    if (!race->NotExpiredByTimeYet() && !race->ShouldShowIcon()) return false;
    if (race->Joined()) {
        if (!Connectivity::Reachable) return false;
        // Not awaited: the window can open with the data at hand while the fetch is under way. A
        // true from here means that showing has begun, not that the window is open.
        race->TryFetchRaceRemoteData(false);
        ShowJoinedRace(uid, opening.mode);
        return true;
    }
    // A player who has not joined is invited only while the race can be run; the icon alone is not
    // enough.
    if (!race->ActiveTimeNow()) return false;
    ShowInfoModal(*race, opening);
    return true;
}

void RaceFlows::ShowRaceEventModal(const std::string& uid, ShowMode mode) {
    if (const RaceEvent* race = FindRace(*_context, uid))
        OpenRaceStandings(*_context, uid, {mode, ModalsTags::RaceEvent, {}, ModalTypesOf(*race).standings});
}

base::Async<> RaceFlows::ExplainRace(std::string uid) {
    // Created before the window opens, so that it notices a DisturbAll from EnterLevelFlow while
    // the window is up.
    const ScreenStay stay(*_context);
    const auto window =
        ShowInfoModal(*FindRace(*_context, uid), {.reason = RaceInfoOpeningReason::Play, .showHelp = true});
    co_await window;
    // The context may have gone while the window was open, so it is tested before the lookup.
    const RaceEvent* race = _context ? FindRace(*_context, uid) : nullptr;
    if (race && race->Joined() && stay.IsUndisturbed()) TryToShowRace(uid);
}

base::Async<ModalEnd> RaceFlows::ShowInfoModal(const RaceEvent& race, const RaceOpening& opening) {
    return OpenRaceInfo(*_context, race.Uid(), opening,
                        {opening.mode, ModalsTags::RaceEvent, {}, ModalTypesOf(race).info});
}

base::Async<bool> RaceFlows::Join(std::string uid) {
    const auto asking = AskServer(*this, _context, [this, uid] { return AskToJoin(uid); });
    const bool isAnswered = co_await asking;
    const RaceEvent* race = _context ? FindRace(*_context, uid) : nullptr;
    // The race itself is asked, not the request, because AskToJoin also returns true for a
    // refusal.
    if (race && race->Joined()) co_return true;
    // Without an answer there is no refusal to tell of.
    if (race && isAnswered) TellRefusal(*race);
    co_return false;
}

void RaceFlows::TellRefusal(const RaceEvent& race) const {
    _context->Resolve<IFloatingTextManager>()->ShowFloatingText(
        race.ActiveTimeNow() ? "GENERIC_MODAL_CONNECTION_ERROR_MESSAGE" : "RACE_PANEL_OVER");
}

// False if there was no answer. A race that is rebuilt meanwhile asks again.
base::Async<bool> RaceFlows::AskToJoin(std::string uid) {
    // The race is looked up anew on each round, since a rebuild cancels the request of the old
    // object. If the race is gone, the loop ends with true, as asking again would not help.
    while (RaceEvent* race = _context ? FindRace(*_context, uid) : nullptr) {
        try {
            auto request = race->TryJoinRace();
            const bool hasJoined = co_await request;
            // True stands for an answer, be it yes or no. Being offline or unanswered gives false,
            // which lets the player try again.
            co_return hasJoined || (Connectivity::Reachable && !race->IsUnanswered());
        } catch (const base::Cancelled&) {
        }
        // Stands outside the handler because C++ allows no co_await in a catch block. The wait
        // also keeps the loop from spinning within one frame.
        co_await base::NextFrame();
    }
    co_return true;
}

base::Async<bool> RaceFlows::LeaveToStartAgain(std::string uid) {
    return AskServer(*this, _context, [this, uid] { return Leave(uid); });
}

base::Async<bool> RaceFlows::Leave(std::string uid) {
    RaceEvent* race = FindRace(*_context, uid);
    if (!race) co_return false;
    auto request = FalseIfRebuilt(race->LeaveRace());
    co_return co_await request;
}

base::Async<bool> RaceFlows::ShowJoinReward(std::string uid) {
    const auto screens = _context->Resolve<IScreensManager>();
    // Leaves before the gift is taken, so that it can still be shown on a later call.
    if (screens->IsTransitionInProgress() || !HasAny(ScreenType::FullHudScreen, screens->TargetScreen()))
        co_return false;
    // The cast gives null for a missing race and for one of another kind; neither has a gift,
    // which counts as done.
    auto* rush = dynamic_cast<DiscoRushEvent*>(FindRace(*_context, uid));
    if (!rush || !rush->HasJoinReward()) co_return true;
    auto shown = _context->Resolve<IRewardPresenter>()->Show(
        rush->TakeJoinReward(), {.TitleText = "DISCORUSH_ENTERED_REWARD_INITIAL_GIVEN", .Mode = ShowMode::Immediate});
    co_await shown;
    // False if the game's context ended while the reward was shown.
    co_return bool(_context);
}

// The answer to "Start" may have been lost, and the gift be paid by a later one.
base::Async<> RaceFlows::ShowJoinedRace(std::string uid, ShowMode mode) {
    auto reward = ShowJoinReward(uid);
    co_await reward;
    // The standings follow even if the gift had to wait; only a lost context stops them.
    if (_context) ShowRaceEventModal(uid, mode);
}

base::Async<> RaceFlows::ClaimRewardFor(std::string uid) {
    RaceEvent* race = FindRace(*_context, uid);
    if (!race || race->LeaveRaceInProgress()) co_return;
    // Read before leaving, which can clear the standings. Places count from 1 there and from 0 in
    // the look settings, so the winner has index 0.
    const int placeIndex = race->GetOwnPlace() - 1;
    const Granted reward = race->ClaimReward();
    // Started after the claim, so that LeaveRace sees a paid prize and waits for the save. It runs
    // on while the reward is shown and is awaited further down.
    auto leaving = Leave(uid);
    // Without a reward the race is still left, but there is nothing to show and no next race is
    // offered.
    if (!reward) co_return;

    const ScreenStay stay(*_context);
    const auto look = RaceEventVisualConfig::Of(*_context, uid);
    const RewardViewOverride cup{.Icon = look ? look->GetViewOverride(placeIndex) : "", .IgnoreAnimation = true};
    auto shown = _context->Resolve<IRewardPresenter>()->Show(
        reward, {.SubtitleText = "ENDLESS_TREASURE_REWARD_SUBTITLE", .ViewOverride = cup, .Mode = ShowMode::Immediate});
    co_await shown;
    // A player who is on the way to a level is not held up by another invitation.
    if (!_context || _context->Resolve<FlowController>()->IsLevelAwaited()) co_return;
    const bool hasLeft = co_await leaving;
    // TryToShowRace comes last, because it opens a window and must not do so unless the other
    // conditions hold.
    if (hasLeft && _context && stay.IsUndisturbed() && TryToShowRace(uid))
        FindRace(*_context, uid)->MarkInvitationShown();
}

void RaceFlows::EnterLevelFlow() const {
    // Comes before the screen check, so that waiting windows are called off even where no level is
    // requested.
    ScreenStay::DisturbAll();
    if (HasAny(ScreenType::FullHudScreen, _context->Resolve<IScreensManager>()->TargetScreen()))
        _context->Resolve<MessageDispatcher>()->TriggerEvent(EventFlowRequestedEvent{});
}

// --- The other ways in ---

class RaceEventModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    std::string Prize() override { return Choose(&RaceEvent::HasResultToTell) ? _raceUid : ""; }
    bool ShouldShow(ScreenType) override {
        // A result goes before an invitation. The first match ends the test and leaves its uid in
        // _raceUid, which Show then opens.
        return Choose(&RaceEvent::HasResultToTell) || Choose(&RaceEvent::ShouldInvite);
    }
    base::Async<bool> Show() override {
        LogAutoPopup("game_event", _raceUid);
        if (!_context->Resolve<RaceFlows>()->TryToShowRace(_raceUid)) co_return false;
        // Marked only once showing has begun, so that a failed attempt does not use up the
        // invitation.
        FindRace(*_context, _raceUid)->MarkInvitationShown();
        co_return true;
    }

private:
    // Not only the foremost race: yesterday's may wait with a prize behind today's.
    template <class Wish>
    bool Choose(Wish wish) {
        const auto manager = _context->Resolve<RaceEventManager>();
        // Keeps the races that the manager currently offers; for the others GetRaceEvent returns
        // null.
        auto races = manager->GetEvents([&](const RaceEvent& race) { return manager->GetRaceEvent(race.Uid()); });
        std::ranges::sort(races, [](const auto& a, const auto& b) { return RaceEventManager::Precedes(*a, *b); });
        const auto due = std::ranges::find_if(races, wish);
        // Emptied when no race fits, so that no uid from an earlier choice is left over.
        _raceUid = due == races.end() ? "" : (*due)->Uid();
        return !_raceUid.empty();
    }

    base::Ref<IContext> _context;
    std::string _raceUid;
};
POPUP_HANDLER(RaceEventModalPriorityHandler);

static std::string ChooseRace(IContext& context, const std::string& namedUid) {
    // Without a name the foremost race with an icon is taken. A named one is found in whatever
    // state, and ShowsRaceIcon checks it before it opens.
    const RaceEvent* race =
        namedUid.empty() ? context.Resolve<RaceEventManager>()->GetHighestPriorityEvent(&RaceEvent::ShouldShowIcon)
                         : FindRace(context, namedUid);
    return race ? race->Uid() : "";
}

static bool ShowsRaceIcon(IContext& context, const std::string& uid) {
    const RaceEvent* race = context.Resolve<RaceEventManager>()->GetRaceEvent(uid);
    return race && race->ShouldShowIcon();
}

static void ShowRace(IContext& context, const std::string& uid, ShowMode mode) {
    if (ShowsRaceIcon(context, uid)) context.Resolve<RaceFlows>()->TryToShowRace(uid, {mode});
}
REGISTER(EventOpener, "races", {ChooseRace, ShowsRaceIcon, ShowRace}, 10);

// For "mossgate --do": "race worldrace" opens that race, "race worldrace join" joins it, "race worldrace 3" scores.
static void AddRaceScriptStep(IContext& context) {
    engine::PlayScript::Add("race", [game = base::Ref<IContext>(&context)](engine::App&, const std::string& words) {
        std::istringstream stream(words);
        std::string uid, what;
        stream >> uid >> what;
        if (what.empty()) return ShowRace(*game, uid, ShowMode::Delayed);
        // A second word other than "join" is read as a number; atoi makes 0 of one that has no
        // digits in front.
        if (what != "join") return game->Resolve<RaceEventManager>()->IncrementScores(uid, std::atoi(what.c_str()));
        game->Resolve<RaceFlows>()->Join(uid);
    });
}
GAME_HOOK(PlayerReady, Features, AddRaceScriptStep);

}  // namespace Zelk
