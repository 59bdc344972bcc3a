#pragma once

#include "config/IConfig.h"
#include "hud/BoosterButton.h"
#include "player/IBoosterManager.h"
#include "player/Player.h"

namespace Zelk {

// What the player has of each of these boosters, ready to be shown. Unknown ones are left out.
std::vector<BoosterViewData> LookUpBoosters(const std::vector<std::string>& uids, const IConfig& config,
                                            const Inventory& inventory, IBoosterManager& boosters);

}  // namespace Zelk
