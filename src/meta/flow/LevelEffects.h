#pragma once

#include "hud/flow/FlowAction.h"

// What a screen can show of a level that was won. All of it is booked already.
namespace Zelk {

inline constexpr double LongestLevelFX = 40;  // seconds

base::Async<> WaitForHudShownFlowAction(Flow& flow);
// Sets the reward flying, once for each level, and does not wait for it.
void TriggerCurrencyFlightFlowAction(Flow& flow);
base::Async<> WaitForLevelRewardTransactionCompletedFlowAction(Flow& flow);

// All three in a row, if there is a reward that has not been shown.
base::Async<> ShowLevelReward(Flow& flow);

}  // namespace Zelk
