/*
 * Registers the quest table as a flat one.
 */
#include "config/tables/Quests.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, QuestConfig);

}  // namespace Zelk
