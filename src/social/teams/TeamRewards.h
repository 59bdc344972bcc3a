#pragma once

#include "player/wallet/Rewards.h"

namespace Zelk {

class IConfig;

// What each mate may claim of a purchase of that product.
base::OrderedMap<std::string, int> SharedRewardOf(const IConfig& config, const std::string& productUid);

// Pays for something that the player has done in the team, and lets it fly. `family` and `item` are for analytics.
bool PayTeamReward(IContext& context, const base::OrderedMap<std::string, int>& amounts, std::string family,
                   std::string item, const RewardMark& mark = {});

}  // namespace Zelk
