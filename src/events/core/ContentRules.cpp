/*
 * Registers two content rules, one for the rows of game events and one for the settings they
 * share. The first checks that texts, rewards, places and dialogs named by a row exist, then looks
 * at its schedule, uid and type. The second checks the numbers that spawning and scoring rely on.
 */
#include "config/rules/ScheduleRule.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"
#include "config/tables/Map.h"

namespace Zelk {

static void CheckGameEvents(TablesCheck& check) {
    check.Refers<GameEventConfig>(
        {{"DisplayName", Named::Text},
         {"DisplayDescription", Named::Text},
         {"DisplayDetails", Named::Text},
         {"VictoryMessage", Named::Text},
         {"FailureMessage", Named::Text},
         {"VictoryReward", Named::Reward},
         {"FailureReward", Named::Reward},
         {"MilestoneConfigs.Reward", Named::Reward},
         {"DailyMilestoneConfigs.Reward", Named::Reward},
         {"POIEntityUid", Named::RowOf<POIEntityConfig>},
         {"SuccessFinalNarrativeId", Named::RowOf<NarrativeDialogConfig>},
         {"FailureFinalNarrativeId", Named::RowOf<NarrativeDialogConfig>},
         {"MilestoneConfigs.PrecedingNarrativeDialogId", Named::RowOf<NarrativeDialogConfig>},
         {"MilestoneConfigs.FollowingNarrativeDialogId", Named::RowOf<NarrativeDialogConfig>}});
    check.Each<GameEventConfig>([](const GameEventConfig& event, RowCheck& row) {
        CheckEventSchedule(event, row);
        // An event "koalas2" would end up with the same asset names as "koalas", so a digit
        // anywhere in the uid is refused.
        row.Need(event.Uid.find_first_of("0123456789") == std::string::npos, "",
                 "must have no digits: the names of its assets drop them");
        // The table holds a plain number, and one that matches no enumerator has an empty name.
        row.Need(!base::NameOf(GameEventGameplayType(event.GameplayType)).empty(), "GameplayType", "is unknown");
    });
}
CONTENT_RULE(CheckGameEvents);

// Without these, levels score nothing.
static void CheckEventSettings(TablesCheck& check) {
    check.Each<GameEventMetaConfig>([](const GameEventMetaConfig& settings, RowCheck& row) {
        row.NeedSet({"GameEventRandomGenConfig", "RelativeTimelineStart"});
        row.NeedPositive({"BaseSpawnChance"});
        for (const std::string stage : {"Good", "Better", "Best", "Complete"}) {
            // Find gives null for a stage that the table lacks, so a missing multiplier fails just
            // as 0 or a negative one does.
            const float* multiplier = settings.StageScoreMultipliers.Find(stage);
            row.Need(multiplier && *multiplier > 0, "StageScoreMultipliers", "needs more than 0 for " + stage);
        }
        // Content is compiled the same on any day, so the past is what lies before the game.
        constexpr int firstYearOfGame = 2026;
        // A start in 2025 passes and one in 2026 fails. An unset start passes here because NeedSet
        // above already asks for it.
        row.Need(!settings.RelativeTimelineStart || settings.RelativeTimelineStart->Year < firstYearOfGame,
                 "RelativeTimelineStart", "must lie in the past");
    });
}
CONTENT_RULE(CheckEventSettings);

}  // namespace Zelk
