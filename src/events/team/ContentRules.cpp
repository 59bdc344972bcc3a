/*
 * Checks the content rows of team events: the texts, rewards and views that they refer to, their
 * schedule, and whether their chests suit the kind of event. The kind in TeamEventType decides at
 * the end which of two chest rules applies.
 */
#include "config/rules/ScheduleRule.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"

namespace Zelk {

static void CheckTeamEvents(TablesCheck& check) {
    check.Refers<TeamCoopGameEventConfig>({{"MainTitleLocTextId", Named::Text},
                                           {"MilestoneConfigs.Rewards", Named::Reward},
                                           {"TopPlayersRewards", Named::Reward},
                                           {"TopTeamsRewards", Named::Reward}});
    check.Each<TeamCoopGameEventConfig>([](const TeamCoopGameEventConfig& event, RowCheck& row) {
        CheckEventSchedule(event, row);
        row.NeedOneOf(event.TeamEventType, "TeamEventType", {"", "TeamCoop", "TeamVsTeam"});
        row.Need(event.ScoreForLevelDifficulty.size() >= 3, "ScoreForLevelDifficulty",
                 "needs one for each of the three difficulties");
        row.Names(Named::View, "hud/" + event.Uid + "_hud", "Uid");
        const auto& chests = event.MilestoneConfigs;
        if (event.TeamEventType == "TeamVsTeam")
            return row.Need(chests.empty(), "MilestoneConfigs", "would cap the score of a contest between teams");
        // An empty TeamEventType also gets here and is held to the same rule as TeamCoop. The size
        // is tested first, so the indexing stays in range. Scores of 100, 250, 250 fail, since
        // equal ones do not rise.
        row.Need(chests.size() == 3 && chests[0].Scores < chests[1].Scores && chests[1].Scores < chests[2].Scores,
                 "MilestoneConfigs", "needs three, with rising Scores");
    });
}
CONTENT_RULE(CheckTeamEvents);

}  // namespace Zelk
