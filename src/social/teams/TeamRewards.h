#pragma once

#include "player/wallet/Rewards.h"

namespace Zelk {

// Pays for something that the player has done in the team, and lets it fly. `family` and `item` are for analytics.
bool PayTeamReward(IContext& context, const base::OrderedMap<std::string, int>& amounts, std::string family,
                   std::string item, const RewardMark& mark = {});

}  // namespace Zelk
