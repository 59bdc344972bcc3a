#pragma once

#include "player/Location.h"

// Which level of a place comes next.
namespace Zelk::LevelSelectionHelper {

// The first that is open and was never passed; empty if there is none.
std::string GetHighestNonPassedLevel(Location& location);
std::string GetHighestAvailableToPlayLevel(Location& location);  // … or else the last that was passed
// The last open one at that stage, or at the nearest below; the first level if there is none.
std::string GetHighestAvailableToPlayLevelWithStage(int stage, Location& location);
int GetLevelIndex(std::string_view levelUid);  // its digits as one number; 0 without any

// Null if there is nothing to offer.
std::shared_ptr<PBGame::LevelState> GetNextLevelInLevelFlow(Location& location);
// For events the later stages count too, where the place has them.
std::shared_ptr<PBGame::LevelState> GetNextLevelInEventFlow(Location& location);

}  // namespace Zelk::LevelSelectionHelper
