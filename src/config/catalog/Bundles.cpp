/*
 * Registers flat tables of bundles and atlases that tolerate a repeated Uid.
 */
#include "config/tables/Bundles.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Greedy, BundleIndexConfig);
CONFIG_TABLE(Greedy, SpriteAtlasIndexConfig);
CONFIG_TABLE(Greedy, BundleInfoConfig);

}  // namespace Zelk
