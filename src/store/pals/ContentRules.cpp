/*
 * Checks that the pals' names and the start level exist, that one pal comes on the first day and
 * that no two share an index.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Match3.h"
#include "config/tables/Shop.h"

#include <algorithm>

namespace Zelk {

static void CheckFurryPals(TablesCheck& check) {
    check.Refers<FurryPalsConfig>({{"LocalizedNameKey", Named::Text}});
    check.Refers<FurryPalsMetaConfig>({{"StartAfterLevelUid", Named::RowOf<ProgressionLevelConfig>}});
    // Counted once over the whole table, so none or two on day 1 marks every row.
    const auto ofFirstDay = std::ranges::count_if(check.Tables().Get<FurryPalsConfig>(),
                                                  [](const auto& pal) { return pal.second->OpeningDayNumber == 1; });
    check.Each<FurryPalsConfig>([&](const FurryPalsConfig& pal, RowCheck& row) {
        row.Need(ofFirstDay == 1, "OpeningDayNumber", "exactly one pal must come on day 1");
        row.NeedUnique(std::to_string(pal.Index), "Index");
    });
}
CONTENT_RULE(CheckFurryPals);

}  // namespace Zelk
