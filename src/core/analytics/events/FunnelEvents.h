#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// A step of a new player's way: FunnelEvent("nux", "tutorial", stepName). Most are told once for each player, by
// LogFunnelStepOnce of player/FunnelSteps.h.
struct FunnelEvent : BaseEvent {
    FunnelEvent(std::string_view category, std::string_view family, std::string_view item);
    // The first start of a level.
    static FunnelEvent FunnelEventWithLevel(std::string_view levelName, std::string_view levelUid);

    // What the attribution service would call a level's step; its sink takes no events.
    std::string GetAppsFlyerEventName() const { return "f_nux_enter_level_" + NuxName; }

    std::string NuxName;         // under which the player's record keeps that the step was told
    bool ShouldBeRecord = true;  // not for a level that the funnel does not count
};

// A flow that an earlier run began and never finished.
BaseEvent FunnelStuckEvent(std::string_view funnel, std::string_view data);

}  // namespace Zelk
