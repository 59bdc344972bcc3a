#include "config/rules/ScheduleRule.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"

namespace Zelk {

static void CheckRoyales(TablesCheck& check) {
    check.Refers<RoyaleGameEventConfig>({{"MainTitleLocId", Named::Text}, {"BoostersPrizes", Named::RewardItem}});
    check.Each<RoyaleGameEventConfig>([](const RoyaleGameEventConfig& royale, RowCheck& row) {
        CheckEventSchedule(royale, row);
        row.Need(!royale.StepPlayersRanges.empty() && royale.StepPlayersRanges.back().MaxPlayers >= 1,
                 "StepPlayersRanges", "needs at least one player in its last step, to share the prize");
    });
}
CONTENT_RULE(CheckRoyales);

}  // namespace Zelk
