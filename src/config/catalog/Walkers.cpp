/*
 * Enters three row types into the catalog, each as Proto.
 */
#include "config/tables/Walkers.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, BehaviorConfig);
CONFIG_TABLE(Proto, SpawnConfig);
CONFIG_TABLE(Proto, SpawnDecorationConfig);

}  // namespace Zelk
