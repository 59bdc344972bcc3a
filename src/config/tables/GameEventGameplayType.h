#pragma once

#include "base/Enum.h"

namespace Zelk {

// The numbers stand in the tables of events.
ENUM(GameEventGameplayType, None = -1, Completion, Competition, Collection, SideMap, Mayor, PopupCity, NewPopupCity,
     EndOfContent)

}  // namespace Zelk
