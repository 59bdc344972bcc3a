#pragma once

#include "core/analytics/events/FunnelEvents.h"
#include "player/Player.h"

namespace Zelk {

// The player's record keeps which steps were told, so a restored save does not tell them again.
inline void LogFunnelStepOnce(Player& player, const FunnelEvent& step) {
    if (!step.ShouldBeRecord || player.IsNuxStepCompleted(step.NuxName)) return;
    Analytics::LogEvent(step);
    player.AddNuxStepCompleted(step.NuxName);
}

}  // namespace Zelk
