/*
 * Pays an event's reward and then shows it. The payment is made before any window opens, so
 * leaving the screen skips windows but not the reward. After it come the reward window, a dialog
 * and, for a won event, the victory, the passport stamp and the kind's last step. The event may be
 * released meanwhile, so what is needed later is copied beforehand or looked up again by uid.
 * FinishClaim reports the end, except when another window takes over or the manager is gone.
 */
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/core/views/GameEventVictoryModal.h"
#include "hud/flow/FlowMessages.h"
#include "hud/rewards/IRewardPresenter.h"
#include "meta/passport/PassportManager.h"
#include "player/IPlayerManager.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

// The event's mark and its reward go into one save.
static Granted PayRewardOf(GameEventBase& event, IContext& context) {
    const auto playerManager = context.Resolve<IPlayerManager>();
    // Held until the function returns, so the Save below and the changes made by Grant are written
    // together. With an invalid reward the mark is still saved.
    const base::Hold oneSave = playerManager->HoldSaves();
    const RewardDict reward = event.ClaimReward();
    playerManager->Save();
    if (!RewardsUtility::IsRewardValid(reward)) return {};
    const GameEventCurrencyFlowData label = event.GetCurrencyFlowAnalyticsData();
    Transaction payment;
    payment.Earn(reward).AddTag(TransactionTag::GameEvent).SetAnalyticsData(label.Category, label.Family, label.Item);
    return context.Resolve<Rewards>()->Grant(std::move(payment));
}

base::Async<> GameEventFlows::ClaimRewardsFor(std::string eventUid) {
    GameEventBase* event = _events->FindGameEventByUid(eventUid);
    if (!event) co_return;
    const auto messages = _context->Resolve<MessageDispatcher>();
    const GameEventGameplayType type = event->GameplayType();
    // Asked before ClaimReward changes the event; the answers below are taken after it.
    const GameEventRewardLocParams texts = event->GetCurrentRewardLocalizationParams();
    const Granted reward = PayRewardOf(*event, *_context);
    // The event may be released while the windows are open.
    const bool isWon = event->IsWon(), showsVictory = event->ShowVictoryModal();
    const std::optional<League> league = event->GetVictoryLeague();
    const std::string dialogUid = event->GetCurrentRewardFollowingNarrativeId();
    if (!event->ShouldShowHudIcon()) _events->OnGameEventExpired.Guarded(*event);
    // Nothing granted means no windows, not even the victory, but the listeners still hear that
    // the claim is done.
    if (!reward) co_return FinishClaim(eventUid, type);
    // Asked before each window, since the player may leave the screen during a wait.
    const auto isStillThere = [this, stay = ScreenStay(*_context)] { return _events && stay.Lasts(); };
    messages->TriggerEvent(GameEventRewardCollected{});

    if (isStillThere()) {
        _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::GameEvent);
        auto shown = _context->Resolve<IRewardPresenter>()->Show(
            reward, {.TitleText = texts.Header, .TitleTextLocParams = texts.Args});
        co_await shown;
    }
    event = _events ? _events->FindGameEventByUid(eventUid) : nullptr;
    if (event && !dialogUid.empty() && isStillThere()) co_await ShowDialog(*event, dialogUid, ShowMode::Delayed);

    if (isWon) {
        if (showsVictory && isStillThere()) co_await ShowVictory(eventUid, league);
        if (isStillThere()) co_await _context->Resolve<PassportManager>()->RevealGameEventStamp(eventUid);
        // FlowOf finds the event anew and gives null once it is released, so this step is then
        // left out.
        if (auto* flow = FlowOf(eventUid); flow && isStillThere()) co_await flow->FinishWonClaim(eventUid);
    } else if (auto* flow = FlowOf(eventUid); flow && isStillThere() && flow->TakeOverAfterClaim(eventUid)) {
        // Neither the event states nor OnClaimDone follow here; the window that took over goes on
        // from this point.
        co_return;
    }
    if (!_events) co_return;
    _events->ProcessEventStates();
    FinishClaim(eventUid, type);
}

base::Async<> GameEventFlows::ShowGameEventAfterReward(std::string eventUid) {
    const GameEventBase* event = _events->FindGameEventByUid(eventUid);
    if (event && event->IsWon() && event->ShowVictoryModal()) co_await ShowVictory(eventUid, event->GetVictoryLeague());
}

base::Async<ModalEnd> GameEventFlows::ShowVictory(std::string eventUid, std::optional<League> league) {
    ModalOptions options = Options(ShowMode::Delayed, true);
    options.params = About(eventUid);
    // The lambda copies the uid and the league, for it may run after this function has returned.
    return _context->Resolve<IModalsBuilder>()->Open<GameEventVictoryModalController>(
        [=](auto& modal) { modal.SetupEvent(eventUid, league); }, options);
}

void GameEventFlows::FinishClaim(const std::string& eventUid, GameEventGameplayType type) {
    const auto messages = _context->Resolve<MessageDispatcher>();
    messages->TriggerEvent(OnClaimDone{eventUid});
    if (type == GameEventGameplayType::EndOfContent) messages->TriggerEvent(EndOfContentClaimedEvent{});
}

}  // namespace Zelk
