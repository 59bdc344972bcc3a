#pragma once

#include "hud/flow/FlowAction.h"

namespace Zelk {

class MapScreenViewPresenter;

// Sent whenever the map decides where to look first.
struct CityLevelPlayedEvent {
    LastLevelPlayedData LastLevel;
};

// The map opens on the level that matters now. After a win its coins fly, and the camera goes on to the next.
base::Async<> ApplyLevelFocusing(Flow& flow, MapScreenViewPresenter* view);

}  // namespace Zelk
