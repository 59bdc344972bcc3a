#pragma once

#include "core/context/IContext.h"
#include "core/formats/RewardsUtility.h"

namespace Zelk {

class Location;

// What the debug panels and the script steps have in common.
namespace LevelCheats {

// Levels are passed once, which opens the next one.
void PassLevels(Location& location, int count);

struct Target {
    std::string levelUid;
    int stage = 0;     // at which it is played
    int position = 0;  // in its location; -1 for one that the player has no state of
};
// "12", "level12", or "level12:2" for its second stage. Throws BadData if there is no such level.
Target FindLevel(IContext& context, Location& location, std::string text);
void StartLevel(IContext& context, const Target& level);

void Give(IContext& context, const RewardDict& things);

}  // namespace LevelCheats

}  // namespace Zelk
