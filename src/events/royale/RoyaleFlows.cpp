/*
 * Decides which royale window opens and carries the player on from there. Taps, the popup queue,
 * links by uid and the script step all end in ShowRoyaleEvent or AutoShow, which open the round
 * for a joined royale and the invitation for others. When the round's window closes, FinishViewing
 * books what was seen, shows a prize if one was granted, and lets the manager move the royale on.
 * After the prize the player may be led to the next level.
 */
#include "events/royale/RoyaleFlows.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/PlayScript.h"
#include "events/core/flows/OpenGameEventModal.h"
#include "events/royale/modals/RoyaleModals.h"
#include "hud/flow/FlowMessages.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/popups/PopupLog.h"
#include "hud/rewards/IRewardPresenter.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreenStay.h"

#include <sstream>

namespace Zelk {

// InitializeByContext resolves the manager, which therefore has to come first.
SERVICE(RoyaleFlows).After("RoyaleEventManager");

// Only a joined round that is not yet won needs the connection: the invitation and a won prize can
// be shown offline.
static bool NeedsConnection(const RoyaleEvent& royale) {
    return royale.Joined() && !royale.RoundWon() && !Connectivity::Reachable;
}

void RoyaleFlows::InitializeByContext(IContext& context) {
    _context = &context;
    _royales = context.Resolve<RoyaleEventManager>();
}

bool RoyaleFlows::ShowRoyaleEvent(const std::string& uid, ShowMode mode) {
    RoyaleEvent* royale = _royales->GetRoyaleEvent(uid);
    if (!royale) return false;
    // Brings the state up to date before the window is chosen. A joined round is left alone here,
    // and FinishViewing processes it once the player has seen it.
    if (!royale->Joined()) _royales->Process(*royale);
    if (NeedsConnection(*royale)) return false;
    OpenRoyaleWindow(*_context, royale->Joined() ? ModalsType::RoyaleEventMainModal : ModalsType::RoyaleEventIntroModal,
                     uid, mode);
    return true;
}

RoyaleEvent* RoyaleFlows::FindDueForAutoShow(RoyaleAutoshowCondition condition) const {
    // Royales that cannot be shown offline are passed over within the search, so one of them does
    // not hide another that could be shown.
    return _royales->GetHighestPriorityEvent(
        [&](const RoyaleEvent& royale) { return royale.ShouldBeAutoShown(condition) && !NeedsConnection(royale); });
}

base::Async<ModalEnd> RoyaleFlows::AutoShow(RoyaleEvent& royale) {
    LogAutoPopup("game_event", royale.Uid());
    if (royale.Joined()) return OpenRoyaleWindow(*_context, ModalsType::RoyaleEventMainModal, royale.Uid());
    // Marked before the window opens, so the invitation counts as shown however that window ends.
    royale.MarkInvitationShown();
    return OpenRoyaleWindow(*_context, ModalsType::RoyaleEventIntroModal, royale.Uid(), ShowMode::Delayed);
}

void RoyaleFlows::FinishViewing(const std::string& uid) {
    // Searches in whatever state the royale is, because one that is no longer offered must still
    // be booked and pay its prize.
    RoyaleEvent* royale = _royales->FindGameEventByUid(uid);
    if (!royale) return;
    if (const Granted prize = royale->ProcessAfterViewing())
        ShowPrize(uid, royale->PrizePoolSize(), royale->LastRoundWinnersCount(), prize);
    // Comes last: pool and winners were read above, before processing can move the royale on to
    // another instance.
    _royales->Process(*royale);
}

// Takes its arguments by value, as the coroutine goes on after FinishViewing has returned and
// references could be gone by then.
base::Async<> RoyaleFlows::ShowPrize(std::string uid, int prizePool, int winners, Granted prize) {
    // Created before the first window opens and asked after the last one closes, so the level flow
    // starts only if the player's stay on the screen was not disturbed in between.
    const ScreenStay stay(*_context);
    _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::RoyaleEvent);
    auto cheers = OpenRoyaleWin(*_context, {uid, prizePool, winners});
    co_await cheers;
    // The context can go away while a window is open, so it is checked after each wait.
    if (!_context) co_return;
    auto shown = _context->Resolve<IRewardPresenter>()->Show(
        prize, {.SubtitleText = "ROYALE_REWARD_SUBTITLE", .Mode = ShowMode::Immediate});
    co_await shown;
    if (_context && stay.IsUndisturbed()) EnterLevelFlow();
}

void RoyaleFlows::EnterLevelFlow() const {
    // Off the full HUD screens no level flow is requested.
    if (HasAny(ScreenType::FullHudScreen, _context->Resolve<IScreensManager>()->TargetScreen()))
        _context->Resolve<MessageDispatcher>()->TriggerEvent(EventFlowRequestedEvent{});
}

// --- The other ways in ---

class RoyaleEventModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType screen) override { return !HasAny(ScreenType::PopupCity, screen) && FindDue(); }
    std::string Prize() override {
        const RoyaleEvent* over = FindDue(RoyaleAutoshowCondition::RoundOver);
        return over ? over->Uid() : "";
    }
    base::Async<bool> Show() override {
        // Searched again, as the royale found by ShouldShow may have changed since. The result
        // tells whether a window was asked for; its closing is not awaited.
        RoyaleEvent* due = FindDue();
        if (due) _context->Resolve<RoyaleFlows>()->AutoShow(*due);
        co_return due != nullptr;
    }

private:
    RoyaleEvent* FindDue(RoyaleAutoshowCondition condition) const {
        return _context->Resolve<RoyaleFlows>()->FindDueForAutoShow(condition);
    }
    RoyaleEvent* FindDue() const {
        using enum RoyaleAutoshowCondition;
        // News of a finished round goes before invitations, and those before the rest. Each
        // condition is tried over all royales before the next one.
        for (const auto condition : {RoundOver, NonJoined, Normal}) {
            if (RoyaleEvent* due = FindDue(condition)) return due;
        }
        return nullptr;
    }

    base::Ref<IContext> _context;
};
POPUP_HANDLER(RoyaleEventModalPriorityHandler);

// A named royale is found in whatever state it is, so ShowsRoyaleIcon still has to decide whether
// it may be opened.
static std::string ChooseRoyale(IContext& context, const std::string& namedUid) {
    const RoyaleEvent* royale =
        namedUid.empty() ? context.Resolve<RoyaleEventManager>()->GetHighestPriorityEvent(&RoyaleEvent::ShouldShowIcon)
                         : FindRoyale(context, namedUid);
    return royale ? royale->Uid() : "";
}

static bool ShowsRoyaleIcon(IContext& context, const std::string& uid) {
    const RoyaleEvent* royale = context.Resolve<RoyaleEventManager>()->GetRoyaleEvent(uid);
    return royale && royale->ShouldShowIcon();
}

static void ShowRoyale(IContext& context, const std::string& uid, ShowMode mode) {
    if (ShowsRoyaleIcon(context, uid)) context.Resolve<RoyaleFlows>()->ShowRoyaleEvent(uid, mode);
}
REGISTER(EventOpener, "royales", {ChooseRoyale, ShowsRoyaleIcon, ShowRoyale}, 20);

// For "mossgate --do": "royale" opens the foremost one; "royale join", "… win 3", "… spend 900" and "… lose" play it.
static void PlayRoyaleStep(IContext& context, const std::string& words) {
    RoyaleEvent* royale = FindRoyale(context, ChooseRoyale(context, ""));
    if (!royale) throw base::BadCall("no royale is running");
    std::string what;
    int number = 1;
    // With "win" alone the read ends before it touches number, which stays 1. "win 3" calls
    // WinStep three times, and calls after the round is decided do nothing. A word in place of the
    // number makes it 0, so nothing is won.
    std::istringstream(words) >> what >> number;
    if (what.empty()) ShowRoyale(context, royale->Uid(), ShowMode::Delayed);
    if (what == "join") royale->JoinRound();
    if (what == "spend") royale->RegisterSpent("plus_moves", number);
    if (what == "lose") royale->ResetStep();
    while (what == "win" && number-- > 0) royale->WinStep();
}

static void AddRoyaleScriptStep(IContext& context) {
    engine::PlayScript::Add("royale", [game = base::Ref<IContext>(&context)](engine::App&, const std::string& words) {
        PlayRoyaleStep(*game, words);
    });
}
GAME_HOOK(PlayerReady, Features, AddRoyaleScriptStep);

}  // namespace Zelk
