/*
 * Shows the reward of the last level as a chain of waits: first for the HUD, then, once the
 * currency is flying, for the transaction to stop blocking the screen. The steps pass nothing to
 * each other; they work through the flow's context and the profile's record of the last level.
 * Neither wait is endless, so the flow that awaits the chain goes on even if the HUD stays hidden.
 */
#include "meta/flow/LevelEffects.h"

#include "base/Clock.h"
#include "base/Patience.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/PlayerProfileLocal.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/GenericModalsBlocker.h"

namespace Zelk {

base::Async<> WaitForHudShownFlowAction(Flow& flow) {
    const auto hud = flow.Context.Resolve<GenericHudManager>();
    const auto flowController = flow.Context.Resolve<FlowController>();
    base::Patience patience("the HUD after a level", 5);
    // A tutorial ends this wait at once, even with the HUD still hidden.
    while (!hud->IsHudVisible() && !flowController->IsBlockedByTutorial() && patience.Lasts()) {
        co_await base::NextFrame();
    }
}

void TriggerCurrencyFlightFlowAction(Flow& flow) {
    const auto profile = flow.Context.Resolve<PlayerProfileLocal>();
    // This is a local copy, so the flag counts only once the record is set back. That and the save
    // come before the flight, so a session that ends halfway has already noted the reward as
    // shown.
    LastLevelPlayedData last = profile->GetLastLevelPlayedData();
    last.CurrencyDropAnimationPlayed = true;
    profile->SetLastLevelPlayedData(last);
    flow.Context.Resolve<IPlayerManager>()->Save();

    flow.Context.Resolve<GenericHudManager>()->RefreshWonderWaypoint();
    for (const auto& extra : base::Registry<LevelRewardExtra>::All()) extra.entry.add(flow.Context);
    flow.Context.Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::LevelReward);
}

base::Async<> WaitForLevelRewardTransactionCompletedFlowAction(Flow& flow) {
    const auto hud = flow.Context.Resolve<GenericHudManager>();
    const auto blocker = flow.Context.Resolve<IGenericModalsBlocker>();
    // The time starts after the wait for the HUD, so the flight has the whole 40 seconds to
    // itself.
    const double end = base::Clock::Time() + LongestLevelFX;
    while ((blocker->IsBlockedBy(BlockingReason::Transaction) || hud->IsBlockedByOther()) &&
           base::Clock::Time() < end) {
        co_await base::NextFrame();
    }
}

base::Async<> ShowLevelReward(Flow& flow) {
    if (flow.LastLevel.LevelUidForCurrencyDropAnimation().empty()) co_return;
    co_await WaitForHudShownFlowAction(flow);
    TriggerCurrencyFlightFlowAction(flow);
    co_await WaitForLevelRewardTransactionCompletedFlowAction(flow);
}

}  // namespace Zelk
