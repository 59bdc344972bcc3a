#include "config/rules/ScheduleRule.h"
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"

#include <algorithm>

namespace Zelk {

static void CheckRaces(TablesCheck& check) {
    check.Refers<RaceGameEventConfig>({{"NameTextId", Named::Text}, {"JoinReward", Named::Reward}});
    check.Each<RaceGameEventConfig>([&](const RaceGameEventConfig& race, RowCheck& row) {
        CheckEventSchedule(race, row);
        row.NeedOneOf(race.RaceEventType, "RaceEventType", {"Simple", "Streak", "Collect"});
        const auto isItsStage = [&](const auto& stage) { return stage.second->RaceEventUid == race.Uid; };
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
        row.NeedUnique(stage.RaceEventUid + " " + std::to_string(stage.SortOrder), "SortOrder");
    });
}
CONTENT_RULE(CheckRaces);

}  // namespace Zelk
