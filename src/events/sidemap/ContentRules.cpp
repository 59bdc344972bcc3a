/*
 * Checks the configured side map events and passes over other kinds. A competition is checked
 * where one exists; after that a pop-up city must name a location row, while the others need an
 * absolute start time.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"
#include "config/tables/Map.h"
#include "events/core/GameEventStatus.h"

namespace Zelk {

static void CheckSideMaps(TablesCheck& check) {
    check.Each<GameEventConfig>([&](const GameEventConfig& event, RowCheck& row) {
        const auto type = GameEventGameplayType(event.GameplayType);
        if (!IsSideMap(type)) return;
        const auto competition = check.Tables().Get<CompetitionGameEventConfig>(event.Uid);
        row.Need(!competition || (competition->SpecialType == "SideMap" && competition->QualificationTarget == 1), "",
                 "needs a competition with the SpecialType SideMap and the QualificationTarget 1");
        if (IsPopupCity(type))
            return row.Names(Named::RowOf<LocationConfig>, event.LevelsConfigName, "LevelsConfigName");
        // CurrentLevel makes its seed from this date and falls back to 0 without it.
        row.Need(event.AbsoluteStartTime.has_value(), "AbsoluteStartTime", "is needed to seed the order of replays");
    });
}
CONTENT_RULE(CheckSideMaps);

}  // namespace Zelk
