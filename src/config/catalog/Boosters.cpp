/*
 * Registers the tables of boosters, lives and boosts, all in the Proto format.
 */
#include "config/tables/Boosters.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, BoosterConfig);
CONFIG_TABLE(Proto, LivesConfig);
CONFIG_TABLE(Proto, BoosterOfferConfig);
CONFIG_TABLE(Proto, SuperBoostProgressConfig);
CONFIG_TABLE(Proto, SuperBoostConfig);

}  // namespace Zelk
