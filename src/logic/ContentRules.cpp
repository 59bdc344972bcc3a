#include "config/rules/TablesCheck.h"
#include "config/tables/Device.h"
#include "config/tables/Social.h"
#include "config/tables/Store.h"

namespace Zelk {

// The expressions of the tables whose features have no rules for them.
static void CheckOtherConditions(TablesCheck& check) {
    check.Refers<AutoPopupPriorityConfig>({{"Priorities.AutoPopupCondition", Named::Condition}});
    check.Refers<NewsConfig>({{"Predicate", Named::Condition}});
    check.Refers<FeedbackConfig>({{"ShowingPredicate", Named::Condition}, {"HidingPredicate", Named::Condition}});
}
CONTENT_RULE(CheckOtherConditions);

}  // namespace Zelk
