/*
 * Registers a check that TipLocalizedTextUid of the transition tips refers to a text.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/System.h"

namespace Zelk {

static void CheckTips(TablesCheck& check) {
    check.Refers<TransitionTipsConfig>({{"TipLocalizedTextUid", Named::Text}});
}
CONTENT_RULE(CheckTips);

}  // namespace Zelk
