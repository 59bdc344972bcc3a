/*
 * Registers a content rule that checks each location's LocationName against the texts.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Map.h"

namespace Zelk {

static void CheckLocations(TablesCheck& check) { check.Refers<LocationConfig>({{"LocationName", Named::Text}}); }
CONTENT_RULE(CheckLocations);

}  // namespace Zelk
