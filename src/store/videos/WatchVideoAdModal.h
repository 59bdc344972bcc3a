#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "core/context/IContext.h"

namespace Zelk {

ENUM(WatchVideoAdViewState, Ready, NotAvailable, Cooldown, Loading);

struct VideoWait {
    WatchVideoAdViewState state = WatchVideoAdViewState::Loading;
    std::string placementUid = {};
    int64_t cooldownEndDate = 0;  // Unix seconds
};

// Waits with the player for a video that is not there yet. True if it has come and he wants to see it.
base::Async<bool> WaitForVideo(IContext& context, VideoWait wait);

}  // namespace Zelk
