#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

bool IsOutOfMovesWheelOpen(IContext& context);

// The wheel for a player out of moves, with its claims and its ways through the store. Done when he has closed it, or
// has won moves: those are sent as a MovesWonEvent.
base::Async<> VisitOutOfMovesWheel(IContext& context, std::string levelUid);

}  // namespace Zelk
