#pragma once

#include "config/IConfig.h"
#include "config/tables/Shop.h"
#include "core/text/ILocalizationManager.h"
#include "hud/widgets/RewardItem.h"
#include "level/Level.h"
#include "player/wallet/Transaction.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

// What the windows around a level have in common: how they show what there is to gain, and what it costs.
namespace Zelk {

// The picture of a currency or a booster.
std::string SpriteOf(const IConfig& config, const std::string& uid);
std::vector<ItemListPanelViewData> RewardsOf(const IConfig& config, const Level& level);
// Empty for an ordinary level.
std::string DifficultyOf(ILocalizationManager& localization, const Level& level);
// Pays the price for that item.
Transaction Purchase(const PriceDict& price, const std::string& item, const std::string& levelUid, const char* tag);

}  // namespace Zelk
