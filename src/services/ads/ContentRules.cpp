/*
 * Checks the ad placement table: the level and the text that a row names are looked up, the
 * placement id must not be empty, and the cooldown must be above 0.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Match3.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckAdPlacements(TablesCheck& check) {
    check.Refers<AdPlacementConfig>(
        {{"UnlockLevel", Named::RowOf<ProgressionLevelConfig>}, {"DescriptionText", Named::Text}});
    check.Each<AdPlacementConfig>([](const AdPlacementConfig& placement, RowCheck& row) {
        row.Need(!placement.PlacementId.empty(), "PlacementId", "is what the ad network is asked for");
        row.Need(placement.CooldownTime > 0, "CooldownTime", "must be above 0, or the caps never hold");
    });
}
CONTENT_RULE(CheckAdPlacements);

}  // namespace Zelk
