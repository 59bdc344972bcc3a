/*
 * Has the content check verify that the update table's messages refer to existing texts.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/System.h"

namespace Zelk {

static void CheckUpdates(TablesCheck& check) {
    check.Refers<GameUpdateConfig>({{"ForceUpdateMessage", Named::Text}, {"SimpleUpdateMessage", Named::Text}});
}
CONTENT_RULE(CheckUpdates);

}  // namespace Zelk
