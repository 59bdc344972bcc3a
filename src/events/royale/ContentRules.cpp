/*
 * Registers a check of the royale table, which holds its rows to conditions on their texts,
 * prizes, schedule, instances and steps.
 */
#include "config/rules/ScheduleRule.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"

namespace Zelk {

static bool EachStepShrinks(const RoyaleGameEventConfig& royale) {
    int fewestBefore = royale.PlayersTotalNumber;
    for (const auto& step : royale.StepPlayersRanges) {
        // Compares the smallest counts: with 100 players in total, steps of 60 to 80 and 40 to 70
        // pass, but a second step starting at 60 fails, as the first may already leave 60.
        if (step.MinPlayers < 1 || step.MinPlayers > step.MaxPlayers || step.MinPlayers >= fewestBefore) return false;
        fewestBefore = step.MinPlayers;
    }
    return true;
}

static void CheckRoyales(TablesCheck& check) {
    check.Refers<RoyaleGameEventConfig>({{"MainTitleLocId", Named::Text}, {"BoostersPrizes", Named::RewardItem}});
    check.Each<RoyaleGameEventConfig>([](const RoyaleGameEventConfig& royale, RowCheck& row) {
        CheckEventSchedule(royale, row);
        row.Need(!royale.StepPlayersRanges.empty() && royale.StepPlayersRanges.back().MaxPlayers >= 1,
                 "StepPlayersRanges", "needs at least one player in its last step, to share the prize");
        row.NeedPositive({"InstanceDurationInMinutes", "InstanceWinsCap", "PlayersTotalNumber"});
        row.Need(royale.SchedulingType != "Relative", "SchedulingType", "cannot be Relative: royales have no cycle");
        // Days become minutes: 2 days are 2880, which 240 divides and 700 does not. The lower
        // bound of 1 keeps a duration of 0 from being divided by.
        row.Need(royale.DurationInDays * 1440 % std::max(1, royale.InstanceDurationInMinutes) == 0,
                 "InstanceDurationInMinutes", "must divide the event's time");
        row.Need(royale.StepPlayersRanges.size() == 7 && EachStepShrinks(royale), "StepPlayersRanges",
                 "needs seven steps, each with fewer players than the one before can leave");
    });
}
CONTENT_RULE(CheckRoyales);

}  // namespace Zelk
