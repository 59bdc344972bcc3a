/*
 * Registers the collection tables, where a repeated Uid costs a row, not the table.
 */
#include "config/tables/Collection.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Greedy, CollectionSetConfig);
CONFIG_TABLE(Greedy, CollectionCardsConfig);
CONFIG_TABLE(Greedy, CollectionConfig);

}  // namespace Zelk
