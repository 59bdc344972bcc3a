/*
 * Checks the rows of the two HUD tables, so that a slot without a known side or without a single
 * name, or an element whose handler or view doesn't fit, is reported for its row and column.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Hud.h"
#include "hud/elements/PriorityList.h"

namespace Zelk {

static void CheckHudTables(TablesCheck& check) {
    check.Each<HudConfig>([](const HudConfig& slot, RowCheck& row) {
        row.Need(NamesSide(slot.Side, "left") || NamesSide(slot.Side, "right"), "Side", "is Left or Right");
        row.Need(!SplitPriorityList(slot.PriorityList).empty(), "PriorityList", "names nobody");
    });
    check.Each<HudAssetReferenceConfig>([](const HudAssetReferenceConfig& element, RowCheck& row) {
        row.Need(element.Handler.ends_with("AssetReference"), "Handler", "names no rule");
        // The view of a royale is named by the event that runs.
        if (element.Handler == "RoyaleEventHudAssetReference") return;
        const bool isOfEvent =
            element.Handler == "UnifiedRaceEventHudAssetReference" || element.Handler == "TeamEventHudAssetReference";
        // A Uid of "race" asks for the view "hud/race_hud" under these two handlers, and for
        // "hud/race" under others.
        row.Names(Named::View, "hud/" + element.Uid + (isOfEvent ? "_hud" : ""), "Uid");
    });
}
CONTENT_RULE(CheckHudTables);

}  // namespace Zelk
