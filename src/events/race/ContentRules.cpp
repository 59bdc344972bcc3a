/*
 * Checks the tables of races and of their stages when the content rules run. References to texts,
 * rewards and rows are declared by column, while the rules that compare several values are tested
 * row by row. The two tables are tied both ways: a stage must name a race, and a race needs at
 * least one stage.
 */
#include "config/rules/ScheduleRule.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"

#include <algorithm>

namespace Zelk {

static void CheckRaces(TablesCheck& check) {
    static constexpr int playersInRace = 5;
    check.Refers<RaceGameEventConfig>({{"NameTextId", Named::Text}, {"JoinReward", Named::Reward}});
    check.Each<RaceGameEventConfig>([&](const RaceGameEventConfig& race, RowCheck& row) {
        CheckEventSchedule(race, row);
        row.NeedOneOf(race.RaceEventType, "RaceEventType", {"Simple", "Streak", "Collect"});
        row.Need(race.SchedulingType != "Relative", "SchedulingType", "cannot be Relative: races take no turns");
        const auto isItsStage = [&](const auto& stage) { return stage.second->RaceEventUid == race.Uid; };
        // No column is named, since what is lacking is a row in the other table.
        row.Need(std::ranges::any_of(check.Tables().Get<RaceStageConfig>(), isItsStage), "", "needs a RaceStageConfig");
    });
    check.Refers<RaceStageConfig>({{"RaceEventUid", Named::RowOf<RaceGameEventConfig>},
                                   {"FirstPlaceReward", Named::Reward},
                                   {"SecondPlaceReward", Named::Reward},
                                   {"ThirdPlaceReward", Named::Reward},
                                   {"NameTextId", Named::Text},
                                   {"IntroTextId", Named::Text},
                                   {"MainModalTextId", Named::Text},
                                   {"LossMainModalTextId", Named::Text},
                                   {"FirstPlaceVictoryMainModalTextId", Named::Text},
                                   {"SecondPlaceVictoryMainModalTextId", Named::Text},
                                   {"ThirdPlaceVictoryMainModalTextId", Named::Text}});
    check.Each<RaceStageConfig>([](const RaceStageConfig& stage, RowCheck& row) {
        row.NeedSet({"RaceEventUid"});
        // The key joins race and order, so two races may each have a stage with SortOrder 1, but
        // one race may not have it twice.
        row.NeedUnique(stage.RaceEventUid + " " + std::to_string(stage.SortOrder), "SortOrder");
        row.NeedPositive({"ScoreGoal", "MinBotTimeToReachGoalInSeconds"});
        // Equal bounds pass: 600 and 600 is fine, 600 and 599 is reported.
        row.Need(stage.MaxBotTimeToReachGoalInSeconds >= stage.MinBotTimeToReachGoalInSeconds,
                 "MaxBotTimeToReachGoalInSeconds", "is less than the least");
        // Prizes may stop after any place but not skip the second: first alone passes, first and
        // third without second does not.
        row.Need(stage.ThirdPlaceReward.empty() || !stage.SecondPlaceReward.empty(), "ThirdPlaceReward",
                 "needs a second prize");
        row.Names(Named::Sprite, "icon_race_event_" + stage.Uid, "Uid");
        // A LossMainModalTextId of "race_lost" needs the texts "race_lost_1" to "race_lost_5",
        // besides the plain id that Refers checks above.
        for (int rank = 1; rank <= playersInRace; rank++)
            row.Names(Named::Text, stage.LossMainModalTextId + "_" + std::to_string(rank), "LossMainModalTextId");
    });
}
CONTENT_RULE(CheckRaces);

}  // namespace Zelk
